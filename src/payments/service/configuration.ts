/** Which payment settings hold: those of the place, where it is the program's, else of the program, else of the app. */
import { toAppError } from '@/core/errors/appError';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import {
  filledText,
  getField,
  getText,
  getValue,
  isObject,
  objectsIn,
  type PlainObject,
  parseJson,
} from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Place } from '@/data/records/places/place';
import { areForProgram, type PlaceList } from '@/data/records/places/placeList';
import { getSyncEngine } from '@/remote/sync/models/models';
import { getInstallationContext } from '@/settings/installation/context';
import type { MethodConfigs, PaymentMethodConfig, PaymentSettings, ResolvedPaymentConfiguration } from '../methods';

export interface ConfigurationQuery {
  readonly masterId?: string;
  /** Tells the program where `masterId` is absent. */
  readonly cardId?: string;
  readonly placeId?: string;
  readonly country?: string;
  /** Among several companies for one method, this one: an offer and its payment must mean the same. */
  readonly preferredProvider?: string;
}

export interface ConfigurationSources {
  readonly eventEmitter: EventBus;
  readonly cardRepository: { findById(id: string): Promise<Card | null> };
  readonly cardMasterRepository: { findById(id: string): Promise<CardMaster | null> };
  readonly placeRepository: { findById(id: string): Promise<Place | null> };
  readonly placeListRepository: {
    findByIds(ids: string[]): Promise<readonly unknown[]>;
    findByPlaceId(placeId: string): Promise<ReadonlyArray<Pick<PlaceList, 'id' | 'masterIds'>>>;
  };
  readonly settingsService: { getPayments(): object };
}

const LIFETIME_MS = 300_000;
const LOWEST_PRIORITY = 999;

const log = logger('PaymentConfiguration');

const isConfig = (value: unknown): value is PaymentMethodConfig => isObject(value);
const toConfigs = (methods: unknown): MethodConfigs =>
  Object.fromEntries(
    Object.entries(isObject(methods) ? methods : {}).flatMap(([type, config]) =>
      isConfig(config) ? [[type, config] as const] : [],
    ),
  );

/** A program's or a place's own settings; none where they name no method. */
function readSettings(value: unknown, intentTemplates: PlainObject | undefined): PaymentSettings | undefined {
  const config = toConfigs(getValue(value, 'methods'));
  if (Object.keys(config).length === 0) return undefined;
  const payee = filledText(getValue(value, 'payee'));
  return { payee, config, limits: getField(value, 'limits', 'object'), intentTemplates };
}

/** Of the wanted company first, then the most important that serves the country, then one that serves all. */
export function selectProvider(
  candidates: readonly PaymentMethodConfig[],
  countries: readonly string[],
  preferred?: string,
): PaymentMethodConfig | undefined {
  const wanted = candidates.filter(({ provider }) => preferred && provider === preferred);
  const ordered = [...(wanted.length > 0 ? wanted : candidates)].sort(
    (first, second) => (first.priority ?? LOWEST_PRIORITY) - (second.priority ?? LOWEST_PRIORITY),
  );
  return (
    ordered.find((config) => config.countries?.some((country) => countries.includes(country))) ??
    ordered.find((config) => !config.countries?.length) ??
    ordered[0]
  );
}

export class PaymentConfigurations {
  private readonly known = new Map<string, { readonly until: number; readonly result: ResolvedPaymentConfiguration }>();
  private readonly releases: ReadonlyArray<() => void>;

  constructor(private readonly sources: ConfigurationSources) {
    const { eventEmitter: bus } = sources;
    this.releases = [
      bus.on<string>(Events.CARDMASTER_UPDATED, (data) => this.forget(getText(data, 'id'))),
      bus.on<string>(Events.CARD_DELETED, () => this.known.clear()),
      bus.on<string>(Events.PLACELIST_CREATED, () => this.known.clear()),
      bus.on<string>(Events.PLACELIST_UPDATED, () => this.known.clear()),
    ];
  }

  dispose(): void {
    for (const release of this.releases) release();
    this.known.clear();
  }

  /** Never fails: what can't be read is passed over. */
  async resolve(query: ConfigurationQuery): Promise<ResolvedPaymentConfiguration> {
    const masterId = query.masterId || (await this.masterOf(query.cardId));
    const { placeId, country, preferredProvider } = query;
    const key = [masterId, placeId, country, preferredProvider].map((part) => part ?? 'none').join('|');
    const cached = this.known.get(key);
    if (cached && cached.until > Date.now()) return cached.result;
    const result = await this.find({ masterId, placeId, country, preferredProvider });
    this.known.set(key, { until: Date.now() + LIFETIME_MS, result });
    return result;
  }

  private async find({
    masterId,
    placeId,
    country,
    preferredProvider,
  }: ConfigurationQuery): Promise<ResolvedPaymentConfiguration> {
    const { cardMasterRepository, placeRepository, settingsService } = this.sources;
    const app = settingsService.getPayments();
    const intentTemplates = getField(app, 'intentTemplates', 'object');

    const isItsPlace = placeId && masterId && (await this.hasPlace(masterId, placeId));
    const place = isItsPlace ? await this.read('place', () => placeRepository.findById(placeId)) : null;
    const setting = place?.settingList?.find(({ name }) => name === 'payment')?.value;
    const ofPlace = readSettings(typeof setting === 'string' ? parseJson(setting) : setting, intentTemplates);
    if (ofPlace) return { settings: ofPlace, selectedTier: 'place' };

    const master = masterId ? await this.read('program', () => cardMasterRepository.findById(masterId)) : null;
    const ofProgram = readSettings(master?.payments, intentTemplates);
    if (ofProgram) return { settings: ofProgram, selectedTier: 'cardmaster' };

    const countries = country ? [country] : (await getInstallationContext()).regions;
    const picks = Object.entries(getField(app, 'config', 'object') ?? {}).flatMap(([method, given]) => {
      const candidates = objectsIn(Array.isArray(given) ? given : [given]);
      const pick = selectProvider(candidates, countries, preferredProvider);
      return pick ? [[method, pick] as const] : [];
    });
    const settings = { ...app, config: Object.fromEntries(picks), intentTemplates };
    return { settings, selectedTier: 'app' };
  }

  /** Links and codes name any place, and would have one brand's money go to another. */
  private async hasPlace(masterId: string, placeId: string): Promise<boolean> {
    const { cardMasterRepository, placeListRepository } = this.sources;
    const program = await this.read('program', () => cardMasterRepository.findById(masterId));
    const own = [...(program?.placeListIds ?? [])];
    const isListed = async () => {
      const lists = await this.read('place’s lists', () => placeListRepository.findByPlaceId(placeId));
      return areForProgram(lists ?? [], masterId, own);
    };
    if (await isListed()) return true;
    const known = await this.read('program’s places', () => placeListRepository.findByIds(own));
    if ((known ?? []).length >= own.length) return false;
    // One that has yet to arrive may name it, and the place comes after its list.
    const engine = getSyncEngine();
    await Promise.all([engine.fetch('PlaceList', own), engine.fetch('Place', [placeId])]);
    return isListed();
  }

  private async masterOf(cardId: string | undefined): Promise<string | undefined> {
    if (!cardId) return undefined;
    return (await this.read('card', () => this.sources.cardRepository.findById(cardId)))?.masterId;
  }

  private async read<Found>(what: string, work: () => Promise<Found | null>): Promise<Found | null> {
    try {
      return await work();
    } catch (cause) {
      log.warn(`The payment settings of a ${what} can't be read`, { code: toAppError(cause).code });
      return null;
    }
  }

  private forget(masterId: string | undefined): void {
    for (const key of this.known.keys()) if (key.startsWith(`${masterId}|`)) this.known.delete(key);
  }
}
