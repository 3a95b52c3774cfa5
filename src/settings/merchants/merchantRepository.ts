/** Brands' merchants, downloaded from the server: found by name, by what they take part in, and by search. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isEmptyObj, isObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { type Merchant, MerchantModel } from '@/data/records/places/merchant';
import { FeatureError } from '@/data/repositoryBase/featureError';
import {
  ModelRepository,
  type OperationContext,
  type ValidationResult,
  type Values,
} from '@/data/repositoryBase/modelRepository';
import type { Database, Stored } from '@/platform/database/types';

export const MERCHANT_CONSTANTS = {
  ERRORS: {
    NOT_FOUND: 'MERCHANT_NOT_FOUND',
    INVALID_DATA: 'INVALID_MERCHANT_DATA',
    CREATION_FAILED: 'MERCHANT_CREATION_FAILED',
    UPDATE_FAILED: 'MERCHANT_UPDATE_FAILED',
    DELETE_FAILED: 'MERCHANT_DELETE_FAILED',
    QUERY_FAILED: 'MERCHANT_QUERY_FAILED',
  },
  VALIDATION: { MIN_NAME_LENGTH: 1, MAX_NAME_LENGTH: 255, MAX_SCRIPT_LENGTH: 10_000 },
  DEFAULTS: { LIMIT: 50, OFFSET: 0, PROMPT_VIEWS: 0, SORT_BY: 'name', SORT_ORDER: 'asc' },
} as const;
const { DEFAULTS, ERRORS, VALIDATION } = MERCHANT_CONSTANTS;

export class MerchantError extends FeatureError {
  override readonly name = 'MerchantError';
}

interface MerchantOptions {
  name?: string;
  hasAffiliate?: boolean;
  hasCustomization?: boolean;
  hasExclusions?: boolean;
  isMultibrand?: boolean;
  /** Looks into names, scripts, categories and keywords. */
  searchTerm?: string;
  /** "name", "products" or "promptViews". */
  sortBy?: string;
  sortOrder?: string;
  limit?: number;
  offset?: number;
}

type Test = (merchant: Merchant) => boolean;
type Compare = (one: Merchant, other: Merchant) => number;

const isFilled = (value: unknown): boolean => isObject(value) && !isEmptyObj(value);
const includesText = (text: string | null | undefined, lowerCased: string): boolean =>
  text?.toLowerCase().includes(lowerCased) ?? false;

const byName: Compare = (one, other) => (one.name ?? '').localeCompare(other.name ?? '');
const ORDERS: ReadonlyMap<string, Compare> = new Map([
  ['products', (one, other) => (one.products ?? 0) - (other.products ?? 0)],
  ['promptViews', (one, other) => one.promptViews - other.promptViews],
]);

function testsOf(options: MerchantOptions): Test[] {
  const { name, hasAffiliate, hasCustomization, hasExclusions, isMultibrand, searchTerm } = options;
  const tests: Test[] = [];
  const keep = (wanted: boolean | undefined, actual: Test): void => {
    if (wanted !== undefined) tests.push((merchant) => actual(merchant) === wanted);
  };
  if (name) tests.push((merchant) => includesText(merchant.name, name.toLowerCase()));
  keep(hasAffiliate, ({ affiliate }) => isFilled(affiliate));
  keep(hasCustomization, ({ custom }) => isFilled(custom));
  keep(hasExclusions, ({ exclude }) => isFilled(exclude));
  keep(isMultibrand, ({ multibrands }) => Boolean(multibrands));
  if (searchTerm) {
    const term = searchTerm.toLowerCase();
    tests.push(({ name: ownName, script, categories, tags }) =>
      [ownName, script, ...categories, ...(tags?.keyword ?? [])].some((text) => includesText(text, term)),
    );
  }
  return tests;
}

function checkName(name: unknown): void {
  const { MIN_NAME_LENGTH: least, MAX_NAME_LENGTH: most } = VALIDATION;
  const length = typeof name === 'string' ? name.trim().length : 0;
  if (length >= least && length <= most) return;
  throw new MerchantError(`Merchant name must be between ${least} and ${most} characters`, ERRORS.INVALID_DATA);
}

function checkScript(script: unknown): void {
  const { MAX_SCRIPT_LENGTH: most } = VALIDATION;
  if (script === undefined || script === null || String(script).length <= most) return;
  throw new MerchantError(`Script must be less than ${most} characters`, ERRORS.INVALID_DATA);
}

export class MerchantRepositoryService extends ModelRepository<Merchant> {
  constructor(database: Database, eventEmitter: EventBus) {
    super(database, MerchantModel, 'MerchantRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.MERCHANT_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.MERCHANT_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.MERCHANT_DELETED;
  }

  /** Deleted merchants included. */
  findByName(name: string): Promise<Stored<Merchant>[]> {
    return this.safeExecute(() => {
      if (typeof name !== 'string' || !name.trim()) {
        throw new MerchantError('Invalid name provided', ERRORS.INVALID_DATA);
      }
      return [...this.records(true).filtered('name CONTAINS[c] $0', name.trim()).sorted('name')];
    }, 'findByName');
  }

  findWithAffiliate(): Promise<Stored<Merchant>[]> {
    return this.findFilled('affiliate', 'findWithAffiliate');
  }

  findWithCustomization(): Promise<Stored<Merchant>[]> {
    return this.findFilled('custom', 'findWithCustomization');
  }

  /** Deleted merchants included. */
  override findWithOptions(options: MerchantOptions = {}): Promise<Stored<Merchant>[]> {
    return this.safeExecute(() => {
      try {
        const { sortBy = DEFAULTS.SORT_BY, sortOrder = DEFAULTS.SORT_ORDER } = options;
        const { offset = DEFAULTS.OFFSET, limit = DEFAULTS.LIMIT } = options;
        const tests = testsOf(options);
        const compare = ORDERS.get(sortBy) ?? byName;
        return this.toArray(this.records(true))
          .filter((merchant) => tests.every((test) => test(merchant)))
          .sort((one, other) => (sortOrder === 'desc' ? compare(other, one) : compare(one, other)))
          .slice(offset, offset + limit);
      } catch (cause) {
        throw new MerchantError('Failed to find merchants with options', ERRORS.QUERY_FAILED, cause);
      }
    }, 'findWithOptions');
  }

  validateMerchantData(data: Values | null | undefined): void {
    if (!data) throw new MerchantError('Invalid merchant data', ERRORS.INVALID_DATA);
    if (data.name !== undefined) checkName(data.name);
    checkScript(data.script);
  }

  /** In place. */
  sortMerchantsByName<Item extends Merchant>(merchants: Item[]): Item[] {
    return merchants.sort(byName);
  }

  protected override validateForUpdate(_id: string, changes: Values | null | undefined): ValidationResult {
    const errors: Array<{ field: string; message: string; code: string }> = [];
    const refuse = (field: string, message: string) => errors.push({ field, message, code: ERRORS.INVALID_DATA });
    const check = (field: string, rule: (value: unknown) => void): void => {
      if (!changes || !(field in changes)) return;
      try {
        rule(changes[field]);
      } catch (cause) {
        refuse(field, cause instanceof Error ? cause.message : `Invalid ${field}`);
      }
    };
    if (!changes) refuse('changes', 'Invalid update data');
    else if ('id' in changes) refuse('id', 'Cannot update immutable field: id');
    check('name', checkName);
    check('script', checkScript);
    return { isValid: errors.length === 0, errors, warnings: [] };
  }

  protected override beforeCreate(data: Values, context: OperationContext): Promise<Values> | Values {
    const { name, script, promptViews } = data;
    if (name !== undefined) {
      if (typeof name !== 'string' || !name.trim()) throw new Error('Merchant name cannot be empty');
      const { MAX_NAME_LENGTH: most } = VALIDATION;
      if (name.length > most) throw new Error(`Merchant name cannot exceed ${most} characters`);
    }
    if (typeof script === 'string' && script.length > VALIDATION.MAX_SCRIPT_LENGTH) {
      throw new Error(`Script cannot exceed ${VALIDATION.MAX_SCRIPT_LENGTH} characters`);
    }
    return super.beforeCreate({ ...data, promptViews: promptViews ?? DEFAULTS.PROMPT_VIEWS }, context);
  }

  /** Given documents replace the stored ones. */
  protected override performUpdate(record: Stored<Merchant>, changes: Values): Stored<Merchant> {
    return this.model.update(this.realm, record, changes);
  }

  private findFilled(field: 'affiliate' | 'custom', operation: string): Promise<Stored<Merchant>[]> {
    return this.safeExecute(
      () => this.sortMerchantsByName(this.toArray(this.records()).filter((merchant) => isFilled(merchant[field]))),
      operation,
    );
  }
}

export const createMerchantRepositoryService = (eventEmitter: EventBus): MerchantRepositoryService =>
  new MerchantRepositoryService(DatabaseManager.getInstance(), eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    merchantRepository: MerchantRepositoryService;
  }
}
