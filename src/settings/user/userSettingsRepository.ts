/** The person's preferences on this device. There is one record of them; nobody selects it by person. */
import { getCountryName } from '@/core/countries/countries';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getLanguage } from '@/core/locale/locale';
import { isObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { toPlainObject } from '@/data/records/base/stringified';
import { type UserSettings, UserSettingsModel } from '@/data/records/person/userSettings';
import { FeatureError } from '@/data/repositoryBase/featureError';
import {
  ModelRepository,
  type OperationContext,
  type ValidationResult,
  type Values,
} from '@/data/repositoryBase/modelRepository';
import type { Database, Stored } from '@/platform/database/types';

export const USER_SETTINGS_CONSTANTS = {
  ERRORS: {
    NOT_FOUND: 'USER_SETTINGS_NOT_FOUND',
    INVALID_DATA: 'INVALID_USER_SETTINGS_DATA',
    CREATION_FAILED: 'USER_SETTINGS_CREATION_FAILED',
    UPDATE_FAILED: 'USER_SETTINGS_UPDATE_FAILED',
    DELETE_FAILED: 'USER_SETTINGS_DELETE_FAILED',
  },
  DEFAULTS: { BIO_AUTH: true, CARD_VIEW: 'big' },
  CARD_VIEWS: { BIG: 'big', SMALL: 'small' },
} as const;
const { ERRORS, DEFAULTS, CARD_VIEWS } = USER_SETTINGS_CONSTANTS;

const PREFERENCE_FIELDS = [
  'bioAuth',
  'scan',
  'settings',
  'card',
  'discover',
  'payments',
  'reminders',
  'logs',
  'social',
  'tax',
];
const IMMUTABLE_FIELDS = ['id', 'createdAt', 'deletedAt'];

export class UserSettingsError extends FeatureError {
  override readonly name = 'UserSettingsError';
}

const invalid = (message: string): UserSettingsError => new UserSettingsError(message, ERRORS.INVALID_DATA);

export class UserSettingsRepositoryService extends ModelRepository<UserSettings> {
  constructor(database: Database, eventEmitter: EventBus) {
    super(database, UserSettingsModel, 'UserSettingsRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.USER_SETTINGS_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.USER_SETTINGS_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.USER_SETTINGS_DELETED;
  }

  findByPersonId(personId: string): Promise<Stored<UserSettings> | null> {
    return this.safeExecute(() => {
      this.validateId(personId);
      return this.preferences();
    }, 'findByPersonId');
  }

  async updateBioAuth(preferenceId: string, bioAuth: boolean): Promise<Stored<UserSettings>> {
    const record = await this.update(preferenceId, { bioAuth });
    this.emitEvent(Events.USER_SETTINGS_BIOAUTH_CHANGED, { preferenceId, enabled: bioAuth });
    return record;
  }

  async updateCardView(preferenceId: string, view: string): Promise<Stored<UserSettings>> {
    this.validateCardView(view);
    const current = await this.findById(preferenceId);
    if (!current) throw new UserSettingsError('Preference not found', ERRORS.NOT_FOUND);
    const record = await this.update(preferenceId, { card: { ...toPlainObject(current.card), view } });
    this.emitEvent(Events.USER_SETTINGS_CARD_VIEW_CHANGED, { preferenceId, view });
    return record;
  }

  /** Country codes. */
  getDiscoverRegions(): Promise<string[]> {
    return this.safeExecute(
      () => (this.preferences()?.discover?.regions ?? []).map(({ country }) => country).filter(Boolean),
      'getDiscoverRegions',
    );
  }

  updateDiscoverRegions(countryCodes: readonly string[]): Promise<void> {
    return this.safeExecute(async () => {
      const regions = countryCodes.map((country) => ({
        type: 'country',
        name: getCountryName(country, getLanguage()) ?? '',
        country,
      }));
      const known = this.preferences();
      const record = known ?? (await this.create({ discover: { cards: true, regions } }));
      if (known) {
        this.realm.write(() => {
          const discover = { cards: known.discover?.cards ?? true, regions };
          this.performUpdate(known, { discover, modifiedAt: new Date() }, {});
        });
      }
      const changes = { discover: { regions: countryCodes } };
      this.emitEvent(Events.USER_SETTINGS_UPDATED, { id: record.id, changes });
      this.eventEmitter.emit(Events.SETTINGS_REGIONS_UPDATED, { regions: countryCodes }, this.name);
      this.eventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'UserSettings' }, this.name);
    }, 'updateDiscoverRegions');
  }

  /** What the person wants on tax receipts. */
  getTaxPreference(): Promise<UserSettings['tax'] | undefined> {
    return this.safeExecute(() => this.preferences()?.tax, 'getTaxPreference');
  }

  setTaxPreference(id: string): Promise<Stored<UserSettings>> {
    return this.safeExecute(() => {
      const record = this.preferences();
      return record ? this.update(record.id, { tax: { id } }) : this.create({ tax: { id } });
    }, 'setTaxPreference');
  }

  validatePreferenceData(data: unknown): void {
    if (!isObject(data)) throw invalid('Invalid preference data');
    if (!PREFERENCE_FIELDS.some((field) => field in data)) {
      throw invalid('Preference data must contain at least one valid field');
    }
  }

  validateCardView(view: string): void {
    const views: readonly string[] = Object.values(CARD_VIEWS);
    if (!views.includes(view)) throw invalid(`Invalid card view: ${view}. Valid views: ${views.join(', ')}`);
  }

  protected override beforeCreate(data: Values, context: OperationContext): Promise<Values> | Values {
    this.validatePreferenceData(data);
    return super.beforeCreate({ ...data, bioAuth: data.bioAuth ?? DEFAULTS.BIO_AUTH }, context);
  }

  protected override validateForUpdate(_id: string, changes: Values): ValidationResult {
    const immutable = IMMUTABLE_FIELDS.find((field) => field in changes);
    if (immutable) throw invalid(`Cannot update immutable field: ${immutable}`);
    return { isValid: true, errors: [], warnings: [] };
  }

  private preferences(): Stored<UserSettings> | null {
    const [record] = this.records(true);
    if (!record) return null;
    this.setupStringifyObjectsWrappers(record);
    return record;
  }
}

export const createUserSettingsRepositoryService = (eventEmitter: EventBus): UserSettingsRepositoryService =>
  new UserSettingsRepositoryService(DatabaseManager.getInstance(), eventEmitter);

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** Country codes. */
    [Events.SETTINGS_REGIONS_UPDATED]: { regions: readonly unknown[] };
  }
}

declare module '@/core/services' {
  interface PartyServices {
    userSettingsRepository: UserSettingsRepositoryService;
  }
}
