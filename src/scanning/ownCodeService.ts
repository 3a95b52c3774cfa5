/** Turns codes of our own into what they stand for, and does it. */

import { type Asker, within } from '@/actions/asker';
import { asWritten, namesIn, sealed } from '@/actions/command/data';
import { findMeantCard } from '@/actions/command/heldCards';
import { isLessThanProducts } from '@/actions/rights';
import type { ActionContext, ActionResult } from '@/actions/types';
import { showUIActions } from '@/actions/uiActions';
import { AppError } from '@/core/errors/appError';
import { UNKNOWN } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { isOver } from '@/core/time/period';
import { getField, getText, isError, isObject, type PlainObject, textsIn } from '@/core/util/objects';
import { isSameValue } from '@/core/util/sameValue';
import { isDoneWithin } from '@/core/util/timing';
import { parseURL } from '@/core/util/url';
import { toPlainObject } from '@/data/records/base/stringified';
import { clock } from '@/platform/clock';
import { validateTiming, validateVersion } from './codeValidity';
import { askAbout } from './ownCode/backendErrors';
import { runOnceToken } from './ownCode/onceToken';
import { createScanScannedPayloadFromOrvikCode } from './ownCode/scanEvents';
import {
  type CodeCollaborators,
  type CodeOrigin,
  type CodeServices,
  findSpot,
  wordOfProduct,
} from './ownCode/services';
import {
  decodePayload,
  decryptParameter,
  encryptParameter,
  type OrvikCodePayload,
  parsePayload,
  type WrittenPayload,
} from './ownCodes';
import type { DecodedOrvikCode } from './scanRecords';

const EMITTER = 'OrvikCodeService';
const log = logger(EMITTER);

interface DecodeOptions {
  /** A code is only refused for its period or for the app's version when asked to. */
  readonly validateTiming?: boolean;
  readonly validateVersion?: boolean;
}

interface HandleOptions extends DecodeOptions, CodeOrigin {
  /** What the scanner has read already. */
  readonly decoded?: DecodedOrvikCode;
}

interface EncodeOptions {
  readonly host?: string;
  /** True unless said otherwise. */
  readonly urlEncode?: boolean;
}

const { host } = BASE_SETTINGS.App.ownCodes;
const builtInKey = BASE_SETTINGS.Credentials.orvik.orvikcode.key;

/** However often it is tried. */
class UnreadableCode extends AppError {
  readonly userMessage = translate('scan.damagedCode');

  constructor(message: string, cause?: unknown) {
    super({ code: UNKNOWN.UNKNOWN_GENERIC, message, cause });
  }
}

async function readContent(read: () => OrvikCodePayload | Promise<OrvikCodePayload>): Promise<OrvikCodePayload> {
  try {
    return await read();
  } catch (cause) {
    throw new UnreadableCode('What the code carries makes no sense', cause);
  }
}

/** An action as the phone or the server keeps it. */
interface KnownAction {
  readonly id?: string;
  readonly object?: string;
  readonly action?: string;
  readonly data?: unknown;
  readonly actions?: unknown;
  readonly startTime?: Date | null;
  readonly endTime?: Date | null;
  readonly minAppVersion?: unknown;
  readonly callback?: unknown;
}

function actionToPayload(known: KnownAction): OrvikCodePayload {
  const { id, object, action, callback, startTime, endTime } = known;
  const data = toPlainObject(known.data);
  const actions = getField(known, 'actions', 'list');
  return {
    id,
    object,
    action,
    data: sealed(isObject(data) ? data : {}),
    ...(actions?.length && { actions: actions.map(toPlainObject) }),
    startTime: startTime ?? undefined,
    endTime: endTime ?? undefined,
    minAppVersion: getText(known, 'minAppVersion'),
    callback,
  };
}

/** A code names the programs that it is for beside its command or in it. */
function dataOf({ data = sealed({}), cardMasters = [], cardRequired }: OrvikCodePayload): PlainObject {
  const { cardMasterIds: _none, ...others } = asWritten(data);
  if (namesIn(data, 'cardMasterIds').length > 0) return asWritten(data);
  return cardRequired && cardMasters.length > 0 ? { ...others, cardRequired, cardMasterIds: cardMasters } : others;
}

/**
 * Anybody can have written what a code carries, also a sealed one: its key lies in every copy of the app. What the
 * server has behind an id is the product's word.
 */
export const wordOf = (
  { encoded, encrypted }: Pick<DecodedOrvikCode, 'encoded' | 'encrypted'>,
  way?: CodeOrigin['way'],
): Asker | undefined => (encoded || encrypted ? { open: way === 'scan' ? 'code' : 'link' } : wordOfProduct(way));

/** What decides what a code does, and with which card. */
const commandIn = (payload: OrvikCodePayload): unknown => {
  const { object, action, actions, callback, cardMasters = [] } = payload;
  const data = dataOf(payload);
  const named = textsIn(data.cardMasterIds);
  const others = cardMasters.filter((id) => !named.includes(id));
  return { object, action, actions, callback, data, others };
};

/** Nobody waits longer for the server's word on a code: then it does what anybody's may. */
const LONGEST_WAIT = 3000;

export class OrvikCodeService {
  constructor(private readonly services: CodeServices) {}

  /** A link that only the product can have made. */
  async encode(
    payload: WrittenPayload,
    id = payload.id ?? '',
    { host: codeHost = host, urlEncode = true }: EncodeOptions = {},
  ): Promise<string> {
    const parameter = await encryptParameter(payload, builtInKey);
    return `https://${codeHost}/${id}?p=${urlEncode ? encodeURIComponent(parameter) : parameter}`;
  }

  async decode(text: string, options: DecodeOptions = {}): Promise<DecodedOrvikCode> {
    const startedAt = clock.monotonic();
    try {
      return check(await this.read(text), options);
    } catch (cause) {
      const failure = {
        reason: isError(cause) ? cause.name : 'unknown',
        duration: clock.monotonic() - startedAt,
        qrcode: text,
        timestamp: new Date().toISOString(),
      };
      this.services.eventEmitter.emit(Events.ORVIKCODE_DECODE_FAILURE, failure, EMITTER);
      throw cause;
    }
  }

  /** What the action of a code's id is, whatever the code itself carries. Uses nothing up. */
  async decodeDefinition(text: string, options: DecodeOptions = {}): Promise<DecodedOrvikCode> {
    const { id, params } = parseURL(text) ?? {};
    if (!id || !params) throw new UnreadableCode('Invalid OrvikCode URL format');
    const kept = await this.findKept(id, params);
    return check({ id, params, ...(kept ?? (await this.fetchDefinition(id))) }, options);
  }

  /** The command of a code that the scanner has read, for who runs it otherwise; nothing for any other code. */
  async readCommand(code: object): Promise<(OrvikCodePayload & { readonly context: ActionContext }) | undefined> {
    const decoded = getField(code, 'decoded', 'object') as DecodedOrvikCode | undefined;
    if (!decoded?.payload) return undefined;
    return { ...decoded.payload, context: { asker: await this.findWord(decoded, 'scan') } };
  }

  async validate(text: string): Promise<boolean> {
    try {
      await this.decode(text, { validateTiming: true, validateVersion: true });
      return true;
    } catch {
      return false;
    }
  }

  /** Does what the code is for. Answers whether that succeeded, or began by inviting the person to a card. */
  async handle(text: string, options: HandleOptions = {}): Promise<boolean> {
    return (await this.run(text, options)).success;
  }

  /** The same, for those who tell the person what came of it. What the action wants to show is shown. */
  async run(text: string, options: HandleOptions = {}): Promise<ActionResult> {
    const { eventEmitter } = this.services;
    try {
      const { validateTiming = true, validateVersion = true } = options;
      const checks = { validateTiming, validateVersion };
      const decoded = options.decoded ? check(options.decoded, checks) : await this.decode(text, checks);
      const { id, payload, params } = decoded;
      eventEmitter.emit(Events.SCAN_SCANNED, createScanScannedPayloadFromOrvikCode(text, decoded), EMITTER);
      const scanSource = decoded.cached ? 'cache' : decoded.remote ? 'remote' : 'payload';
      const scan = { id, object: payload.object, action: payload.action, scanSource };
      eventEmitter.emit(Events.ORVIKCODE_SCAN, scan, EMITTER);
      const result = params.o
        ? await runOnceToken(decoded, options, this.services)
        : await this.runPayload(decoded, options);
      showUIActions(result.uiActions, eventEmitter, EMITTER);
      return result;
    } catch (error) {
      const failure = { qrcode: text, error, timestamp: new Date().toISOString() };
      eventEmitter.emit(Events.SCAN_ERROR, failure, EMITTER);
      throw error;
    }
  }

  /** Somebody who scans another brand's code on a card means that brand's card. */
  private async runPayload(decoded: DecodedOrvikCode, origin: CodeOrigin): Promise<ActionResult> {
    const { id, payload } = decoded;
    const { actionService, cardRepository } = this.services;
    const { object, action, actions, callback, cardMasters = [] } = payload;
    const data = dataOf(payload);
    const { cardContext, spotContext } = origin;
    const card = cardRepository && (await findMeantCard(cardMasters, [cardContext?.id], { cardRepository }));
    const cardId = card?.id;
    const spot = await findSpot(origin, card && spotContext ? [card] : [], this.services);
    const resolve = (here: typeof spot) => actionService.resolveContext({ data, partial: { spot: here }, cardId });
    const found = await resolve(spot);
    // Where somebody sits with one brand's card is nothing for another's code.
    const isOthers = cardContext && found.context.card?.id !== cardContext.id && wordOf(decoded, origin.way)?.open;
    const { context, projected } = isOthers ? await resolve(undefined) : found;
    // Who has to join first is taken for somebody who may have left by then.
    const word = await this.findWord(decoded, origin.way, !context.card);
    const isCardMeant = cardId !== undefined && projected.cardId === cardId;
    return actionService.execute(
      {
        id,
        object,
        action,
        data: { ...(isCardMeant && { cardId, cardMasterIds: [card?.masterId] }), ...data },
        actions,
        context: { ...projected, asker: within(origin.asker, word) },
        callback,
      },
      context,
    );
  }

  /** A code that the server knows, word for word, is the product's, though it carries all it says. */
  private async findWord(
    decoded: DecodedOrvikCode,
    way: CodeOrigin['way'],
    mayWait = false,
  ): Promise<Asker | undefined> {
    const { id, payload } = decoded;
    const word = wordOf(decoded, way);
    if (!word?.open || !id) return word;
    if (!isLessThanProducts(payload, mayWait ? { ...word, isKept: true } : word)) return word;
    let isKnown = false;
    const look = async () => {
      try {
        const known = actionToPayload(await this.services.actionService.fetchDefinition(id));
        validateTiming(known);
        isKnown = isSameValue(commandIn(known), commandIn(payload));
      } catch (cause) {
        log.info('The server has no such code', { id }, cause);
      }
    };
    await isDoneWithin(LONGEST_WAIT, look());
    return isKnown ? wordOfProduct(way) : word;
  }

  private async read(text: string): Promise<DecodedOrvikCode> {
    const link = parseURL(text);
    if (!link) throw new UnreadableCode('Invalid OrvikCode URL format');
    const { id, params } = link;
    const { p, q, o } = params;
    const open = async (sealed: string) => parsePayload(await decryptParameter(sealed, builtInKey));
    if (p) return { id, params, payload: await readContent(() => open(p)), encrypted: true };
    if (q) return { id, params, payload: await readContent(() => decodePayload(q)), encoded: true };
    if (!id) throw new UnreadableCode('No valid payload parameter found (p or q)');
    if (o) return { id, params, ...(await this.fetchDefinition(id)) };
    const kept = await this.findKept(id, params);
    if (kept) return { id, params, ...kept };
    return {
      id,
      params,
      payload: actionToPayload(await askAbout(id, () => this.services.actionService.fetchIntent(id, { ...params }))),
      remote: true,
    };
  }

  /** Only for codes that say no more than their id. */
  private async findKept(id: string, params: object) {
    const kept = Object.keys(params).length === 0 ? await this.services.actionService.findById(id) : undefined;
    return kept && !isOver(kept.expiresAt) ? ({ payload: actionToPayload(kept), cached: true } as const) : undefined;
  }

  private async fetchDefinition(id: string) {
    const definition = await askAbout(id, () => this.services.actionService.fetchDefinition(id));
    return { payload: actionToPayload(definition), remote: true } as const;
  }
}

function check(decoded: DecodedOrvikCode, options: DecodeOptions): DecodedOrvikCode {
  if (options.validateTiming) validateTiming(decoded.payload);
  if (options.validateVersion) validateVersion(decoded.payload);
  return decoded;
}

/** Without the collaborators it reads and makes codes, and runs what needs no card. */
export const createOrvikCodeService = (
  eventEmitter: CodeServices['eventEmitter'],
  actionService: CodeServices['actionService'],
  collaborators: CodeCollaborators = {},
): OrvikCodeService => new OrvikCodeService({ eventEmitter, actionService, ...collaborators });

declare module '@/core/services' {
  interface PartyServices {
    orvikCodeService: OrvikCodeService;
  }
}
