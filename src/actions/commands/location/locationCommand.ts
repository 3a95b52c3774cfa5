/** "location": where the person is, how far it is to somewhere, and checking in. */
import { createActionError } from '@/core/errors/actionErrors';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { estimateRoute } from '@/location/geocoding/services/estimate';
import type { PositionOptions } from '@/location/locationService';
import { getNavigationService, type NavigationService } from '@/location/navigation';
import { calculateDistance, isValidPosition, type Position, TransportMode } from '@/location/types';
import { clock } from '@/platform/clock';
import { isOutsider } from '../../asker';
import { BaseActionCommand, type CommandRun } from '../../command/baseCommand';
import { type CommandData, flagIn, memberIn, numberIn, recordIn, textIn } from '../../command/data';
import { done, failed } from '../../command/results';
import { askIfThere } from '../../command/spot';
import { type CommandHandler, cardOf, verb, verbOn } from '../../command/verb';
import { detachPlace } from '../../detach';
import type { CommandResult } from '../../types';
import { ActionObject, LocationAction } from '../../vocabulary';
import { parseDestination } from './destination';
import { findNearestPlaces } from './nearestPlaces';
import type { LocationCommandServices } from './services';
import { askToLeave, checkInAtSpot, checkOutOfSpots } from './spotCheckIn';

const CURRENT = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 60_000 } as const;
/** Each costs money. */
const MOST_LOOK_UPS = 5;
const MINUTE_MS = 60_000;
/** Metres within which the card's own place counts as where the person is. */
const AT_OWN_PLACE = 100;

const FAILURES: Readonly<Record<string, readonly [code: string, message: string]>> = {
  [LocationAction.NAVIGATE]: ['NAVIGATION_ERROR', 'Navigation failed'],
  [LocationAction.CHECKIN]: ['CHECKIN_ERROR', 'Check-in failed'],
  [LocationAction.SETSPOT]: ['CHECKIN_ERROR', 'Check-in failed'],
  [LocationAction.REMOVESPOT]: ['CHECKOUT_ERROR', 'Check-out failed'],
  [LocationAction.ADDRESS]: ['GEOCODE_ERROR', 'Address lookup failed'],
  [LocationAction.POSITION]: ['GEOCODE_ERROR', 'Position lookup failed'],
};

const NEED_POSITION: ReadonlySet<string> = new Set([
  LocationAction.CURRENT,
  LocationAction.CHECKIN,
  LocationAction.SETSPOT,
  LocationAction.DISTANCE,
  LocationAction.DURATION,
  LocationAction.NEARESTPLACES,
  LocationAction.AT,
]);

const explain = (code: string, message: string, data: PlainObject): CommandResult =>
  failed(code, message, data, { category: 'business', retryable: true });

/** The phone doesn't tell where it is: it may not, or it can't. */
class PositionUnknown extends Error {}

const modeOf = (mode: unknown): TransportMode | undefined =>
  Object.values(TransportMode).find((known) => known === mode);

export class LocationActionCommand extends BaseActionCommand<LocationCommandServices> {
  readonly object = ActionObject.LOCATION;
  protected override readonly verbTable = () => import('./locationVerbs');

  /** When pages have lately had addresses looked up. */
  private lookUps: number[] = [];

  private readonly navigate: CommandHandler = async (data) => {
    const action = LocationAction.NAVIGATE;
    const name = ['to', 'destination'].find((each) => memberIn(data, each));
    if (!name) return explain('MISSING_DESTINATION', 'Navigation destination is required', { action });
    const position = parseDestination(data, name);
    const wished = (option: string) => textIn(data, `options.${option}`) ?? textIn(data, option);
    const [mode, provider] = [wished('mode'), wished('provider')];
    await (await this.navigation()).openInMaps(position, { mode: modeOf(mode), provider });
    const options = { mode, provider, ...recordIn(data, 'options') };
    return done({ action, destination: memberIn(data, name), position, options, navigated: true });
  };

  private readonly tellPosition: CommandHandler = async (data) => {
    const position = await this.readPosition({
      enableHighAccuracy: flagIn(data, 'enableHighAccuracy') ?? CURRENT.enableHighAccuracy,
      timeout: numberIn(data, 'timeout') ?? CURRENT.timeout,
      maximumAge: numberIn(data, 'maximumAge') ?? CURRENT.maximumAge,
    });
    const country = await this.services.locationService.getCurrentCountry(position);
    const value = { country, location: position, position };
    return { ...done({ action: LocationAction.CURRENT, ...value }), value };
  };

  private readonly checkIn = (data: CommandData, run: CommandRun, card?: Card) =>
    checkInAtSpot(data, run, card, this.services);
  private readonly askIfThere = (data: CommandData, _run: CommandRun, card?: Card) =>
    askIfThere(data, card, this.services);
  private readonly checkOut = (data: CommandData, _run: CommandRun, card?: Card) =>
    checkOutOfSpots(data, card, this.services);

  private readonly measure: CommandHandler = async (data) => {
    const action = LocationAction.DISTANCE;
    const way = await this.findWay(data);
    if (!way) return explain('MISSING_DESTINATION', 'Destination coordinates required', { action });
    return done({ action, ...way.ends, distance: way.distance, unit: 'meters' });
  };

  private readonly estimate: CommandHandler = async (data, { context }) => {
    const action = LocationAction.DURATION;
    const way = await this.findWay(data);
    if (!way) return explain('MISSING_DESTINATION', 'Destination coordinates required', { action });
    const { distance, destination, isFromHere } = way;
    const navigation = await this.navigation();
    const mode = modeOf(textIn(data, 'mode')) ?? navigation.getOptimalTransportMode(distance);
    // The routes of map services begin where the phone is.
    const eta = !isFromHere
      ? { ...estimateRoute(destination, mode, distance), atPlace: navigation.isAtPlace(distance) }
      : await navigation.getETA(destination, mode);
    const card = textIn(data, 'cardId') || context.card?.id;
    const place = distance < AT_OWN_PLACE && card ? await this.findOwnPlace(card) : undefined;
    const estimated = { ...eta, ...(place && { place, atPlace: true }), transportMode: mode };
    return done({ action, ...way.ends, distance, eta: estimated });
  };

  private readonly findNearest: CommandHandler = async (data, run) => {
    const currentPosition = await this.readPosition();
    const found = await findNearestPlaces(currentPosition, data, run, this.services);
    const radius = numberIn(data, 'radius');
    const places = radius && radius > 0 ? found : found[0];
    return done({ action: LocationAction.NEARESTPLACES, places, currentPosition, radius });
  };

  private readonly findAddress: CommandHandler = async (data) => {
    const name = ['of', 'position'].find((each) => memberIn(data, each));
    const position = name ? parseDestination(data, name) : await this.readPosition();
    const address = await this.services.locationService.geocodePosition(position);
    return done({ action: LocationAction.ADDRESS, position, address });
  };

  private readonly findPosition: CommandHandler = async (data, { command }) => {
    const action = LocationAction.POSITION;
    const address = textIn(data, 'address');
    if (!address) return explain('MISSING_ADDRESS', 'Address is required', { action });
    if (isOutsider(command.context?.asker) && !this.mayLookUp()) {
      return explain('TOO_MANY_REQUESTS', 'Pages look up a few addresses a minute', { action });
    }
    const positions = await this.services.locationService.reverseGeocode(address);
    return done({ action, address, position: positions[0], positions });
  };

  private readonly testPresence: CommandHandler = async (data) => {
    const action = LocationAction.AT;
    const placeId = textIn(data, 'placeId');
    if (!placeId) return explain('MISSING_PLACE_ID', 'Place ID is required for presence check', { action });
    const place = await this.services.placeRepository.findById(placeId);
    const point = { lat: place?.lat, lng: place?.lng };
    if (!isValidPosition(point)) return explain('INVALID_PLACE', 'Invalid place ID', { action, placeId });
    const position = await this.readPosition({ enableHighAccuracy: true });
    const distance = calculateDistance(position, point);
    const atPlace = (await this.navigation()).isAtPlace(distance);
    return done({ action, placeId, table: memberIn(data, 'table'), atPlace, distance, position });
  };

  /** In the form in which the next step of a chain sends it. */
  private readonly findCurrentSpot = async (data: CommandData, _run: CommandRun, card?: Card) => {
    const action = LocationAction.CURRENTSPOT;
    const cardId = card?.id;
    if (!cardId) {
      return explain('MISSING_CARD_ID', 'Card context required to resolve the current session', { action });
    }
    const { spotSessionManager } = this.services;
    const session = textIn(data, 'session');
    const shift = session === 'spot' ? null : spotSessionManager.getShiftSession(cardId);
    const found = shift ?? (session === 'shift' ? undefined : await spotSessionManager.getActiveSession(cardId));
    const { placeId, name } = found?.spot ?? {};
    if (!placeId) return explain('NO_ACTIVE_SPOT', 'No active session to resolve', { action });
    return { success: true, value: { data: { body: { spot: { location: { placeId, name } } } } } };
  };

  readonly handlers = {
    [LocationAction.NAVIGATE]: verb(this.navigate),
    [LocationAction.CURRENT]: verb(this.tellPosition),
    [LocationAction.CHECKIN]: verbOn(cardOf, this.checkIn, this.askIfThere),
    [LocationAction.SETSPOT]: verbOn(cardOf, this.checkIn, this.askIfThere),
    [LocationAction.REMOVESPOT]: verbOn(cardOf, this.checkOut, (data, _run, card) =>
      askToLeave(data, card, this.services),
    ),
    [LocationAction.DISTANCE]: verb(this.measure),
    [LocationAction.DURATION]: verb(this.estimate),
    [LocationAction.NEARESTPLACES]: verb(this.findNearest),
    [LocationAction.ADDRESS]: verb(this.findAddress),
    [LocationAction.POSITION]: verb(this.findPosition),
    [LocationAction.AT]: verb(this.testPresence),
    [LocationAction.CURRENTSPOT]: verbOn(cardOf, this.findCurrentSpot),
  };

  /** The phone may keep to itself where it is. */
  override async validateCommand(...[command, context]: Parameters<BaseActionCommand['validateCommand']>) {
    const verdict = await super.validateCommand(command, context);
    if (!NEED_POSITION.has(command.action)) return verdict;
    const issue = { field: 'permission', code: ACTION.ACTION_PERMISSION_DENIED };
    try {
      const { status } = await this.services.permissionRepository.checkPermission(PermissionFeature.LOCATION);
      if (status === PermissionStatus.ALLOWED) return verdict;
      const refusal = { ...issue, message: `Location permission required for ${command.action}` };
      return { ...verdict, isValid: false, errors: [refusal, ...verdict.errors] };
    } catch {
      return { ...verdict, warnings: [{ ...issue, message: 'Could not verify location permission' }] };
    }
  }

  protected override fail(action: string, cause: unknown): CommandResult {
    if (cause instanceof PositionUnknown) {
      const error = createActionError(ACTION.ACTION_PERMISSION_DENIED, cause.message);
      return { success: false, error: { ...error, severity: 'high', retryable: true } };
    }
    const [code, message] = FAILURES[action] ?? [];
    if (!code) return explain('EXECUTION_ERROR', messageOr(cause), { action });
    return explain(code, `${message}: ${messageOr(cause)}`, { action });
  }

  private async readPosition(options?: PositionOptions): Promise<Position> {
    try {
      return await this.services.locationService.getCurrentPosition(options);
    } catch {
      throw new PositionUnknown('Location unavailable (permission denied or GPS unavailable)');
    }
  }

  /** Begins where the phone is unless the data say otherwise. Nothing where they name no end. */
  private async findWay(data: CommandData) {
    const [from, to] = [memberIn(data, 'from'), memberIn(data, 'to')];
    if (!to) return undefined;
    const start = from ? parseDestination(data, 'from') : await this.readPosition();
    const destination = parseDestination(data, 'to');
    return {
      ends: { from: from ?? start, to },
      distance: calculateDistance(start, destination),
      destination,
      isFromHere: !from,
    };
  }

  private async findOwnPlace(cardId: string) {
    const places = await this.services.placeRepository.find();
    return detachPlace(places.find((place) => place.cardId === cardId));
  }

  private mayLookUp(): boolean {
    const now = clock.monotonic();
    this.lookUps = this.lookUps.filter((time) => now - time < MINUTE_MS);
    if (this.lookUps.length >= MOST_LOOK_UPS) return false;
    this.lookUps.push(now);
    return true;
  }

  private navigation(): Promise<NavigationService> {
    const { locationService, registryManager } = this.services;
    return getNavigationService(locationService, registryManager);
  }
}
