/**
 * "remote": calls servers for a brand: the product's own, which learn who asks, and those of others, which
 * learn nothing but what the brand has stored for them. Also keeps a page's sockets.
 */

import { messageOf } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { isOver } from '@/core/time/period';
import { generateId } from '@/core/util/ids';
import { getField, getText, isObject, type PlainObject } from '@/core/util/objects';
import { substituteUri } from '@/core/util/templates';
import { isRemoteUrl } from '@/core/util/url';
import type { Action } from '@/data/records/action';
import { ORVIK_ID } from '@/data/records/cards/cardMaster';
import { isOfBrand } from '@/data/repositories/brandHosts';
import { CredentialKind } from '@/data/secure/appCredentials';
import { type Address, isSameOrigin, readAddress } from '@/platform/address';
import { isApiServer, isOrvikEndpoint } from '@/remote/api/request/ownHosts';
import { redactUrl } from '@/remote/api/request/redact';
import type { RemoteRequest } from '@/remote/api/types';
import { isOutsider } from '../../asker';
import { BaseActionCommand, type CommandRun, OWN_WORDS } from '../../command/baseCommand';
import { CommandError } from '../../command/commandError';
import {
  asWritten,
  type CommandData,
  flagIn,
  listIn,
  memberIn,
  namesIn,
  numberIn,
  recordIn,
  sealed,
  textIn,
} from '../../command/data';
import { done, failed } from '../../command/results';
import type { CommandServices } from '../../command/services';
import { ASKS_ITSELF, type CommandHandler, refuseOutsider, verb } from '../../command/verb';
import type { CommandResult } from '../../types';
import { ActionObject, isValidObjectActionPair, RemoteAction } from '../../vocabulary';
import { describeFailure } from './failure';
import { enterOthersServer, enterOwnServer } from './ownServers';
import { endpointKeyOf, findPlaceFault, headersOf, hostUnder, joinPath, refuseData, withQuery } from './target';

interface Services extends CommandServices {
  remoteService: Pick<PartyServices['remoteService'], 'callRaw' | 'connect' | 'send' | 'close' | 'clean'>;
  settingsService: PartyServices['settingsService'];
  cardService: CommandServices['cardService'] &
    Pick<PartyServices['cardService'], 'getCredentials' | 'getCardCredentials'>;
  cardMasterService: CommandServices['cardMasterService'] & Pick<PartyServices['cardMasterService'], 'getCredentials'>;
  spotSessionManager: Pick<PartyServices['spotSessionManager'], 'getActiveSession' | 'getShiftSession'>;
  actionRepository: { findById(id: string): Promise<Action | null> };
  actionService: Pick<PartyServices['actionService'], 'fetchIntent'>;
}

/** The product's own keys, which open the product's servers and nobody else's. */
const OWN_PROVIDER = 'orvik';
/** Goes into the addresses of sockets, never into a header. */
const SOCKET_TOKEN = 'x-access-token';
/** What a command says about the call and not to the server. */
const ABOUT = ['headers', 'body', 'cardId', 'masterId', 'credentials', 'showLoading', 'params', 'tenant'];
const ABOUT_TARGET = ['method', 'uri', 'url', 'hostKey', 'endpoint', 'signal'];

const log = logger('RemoteActionCommand');

const isEncrypted = (address: string): boolean => /^(?:https|wss):\/\//i.test(address);

export class RemoteActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.REMOTE;
  protected override readonly verbTable = () => import('./remoteVerbs');

  /** Runs what is stored, or what the server has, behind an id. A circle ends at the action service's limit. */
  private readonly runAction: CommandHandler = async (data, { command, context, actions, admit }) => {
    if (isObject(command.callback)) {
      // The product's servers say whom to tell. Others could mean anybody.
      if (!(await admit('brandItself', { masterId: ORVIK_ID }))) return refuseOutsider(command.action);
      return this.sendCallback(command.callback);
    }
    const id = textIn(data, 'id') || command.id;
    if (!id) return refuseData('remote.do requires an action id (data.id or command.id)');
    const stored = await this.services.actionRepository.findById(id);
    const { actionService } = this.services;
    const isKept = stored && !isOver(stored.expiresAt);
    const found = isKept ? stored : await actionService.fetchIntent(id, asWritten(data));
    if (isObject(found.callback)) return this.sendCallback(found.callback);
    const { object, action } = found;
    if (!isValidObjectActionPair(object, action)) return refuseData(`Unknown action type: ${action}`);
    return actions.execute({ object, action, data: recordIn(sealed(found), 'data') ?? {} }, context);
  };

  private readonly callServer: CommandHandler = async (_written, run) => {
    const { settingsService: settings, remoteService, cardMasterService } = this.services;
    const isOpen = run.command.context?.asker?.open !== undefined;
    const isProducts = (address: Address) => (isOpen ? isApiServer : isOrvikEndpoint)(address, settings);
    const { to: target, data: given, isTrusted } = run.reach((data) => this.addressOf(data), isProducts);
    if (!isTrusted && isOpen) return this.refuseUnknownHost(run.command);
    const reason = findPlaceFault(given);
    if (reason) {
      const traits = { category: 'validation', severity: 'high' } as const;
      const { error, success } = failed('invalid_place', 'invalid_place', undefined, traits);
      return { success, error: error && { ...error, details: { message: 'invalid_place', reason } } };
    }
    const isOwn = isProducts(target);
    const entry = isOwn
      ? await enterOwnServer(given, target, run, { settings, cardMasterService })
      : await enterOthersServer(given, target, run);
    if ('refusal' in entry) return entry.refusal;
    const { address, data, isForCard, isConfirmed } = entry;
    const hideLoading = flagIn(data, 'showLoading') ? this.showLoading() : undefined;
    try {
      const cardId = textIn(data, 'cardId');
      const credentials = await this.keysFor(data, { cardId, masterId: textIn(data, 'masterId') }, isOwn, address, run);
      const { [SOCKET_TOKEN]: _token, ...keys } = { ...(isForCard && (await this.tokenOf(run))), ...credentials };
      const request = requestOf(data, address);
      const options = {
        headers: headersOf(recordIn(data, 'headers'), keys),
        skipAppAuth: !isOwn,
        ...(isOwn && { endpointKey: endpointKeyOf(address) }),
        spot: cardId ? await this.spotOf(cardId) : undefined,
        card: run.context.card && { id: run.context.card.id },
        tenant: this.tenantOf(data, address, run),
        tenantResolved: true,
        isConfirmed,
        // What the phone fills in for a code or a link is for this server, which can lead on to anybody.
        isPersonal: isOwn || (isTrusted && isOpen),
      };
      try {
        return { success: true, data: await remoteService.callRaw(request, options) };
      } catch (cause) {
        const failure = describeFailure(cause, address);
        const { code, source, status } = failure.log;
        log.error('remote.api.error', { code, source, status, method: request.method, uri: redactUrl(address) });
        return { success: false, error: failure.error };
      }
    } finally {
      hideLoading?.();
    }
  };

  private readonly connect: CommandHandler = async (written, run) => {
    const { remoteService } = this.services;
    const hostKey = textIn(written, 'hostKey');
    const { to: address, data } = run.reach(
      (given) => toAddress(this.socketOf(given)),
      () => hostKey !== undefined,
    );
    const { card, cardMaster } = run.context;
    const owner = {
      cardId: textIn(data, 'cardId') || card?.id,
      masterId: textIn(data, 'masterId') || cardMaster?.id,
    };
    const credentials = await this.keysFor(data, owner, Boolean(hostKey), address, run);
    const options = recordIn(data, 'options');
    const names = listIn(data, 'protocols') ? namesIn(data, 'protocols') : textIn(data, 'protocols')?.split(',');
    const protocols = names?.flatMap((name) => name.trim() || []);
    const source = textIn(options, 'source');
    const retries = numberIn(options, 'retries');
    // Filled before it is read: what stands in braces would be escaped.
    const socket = toAddress(textIn(data, 'credentials') ? substituteUri(this.socketOf(data), credentials) : address);
    if (!(await this.isForAsker(socket, run))) return refuseOutsider(run.command.action);
    // Only an open page closes its sockets again. One that a button or a chain opens would stay, and nobody hears it.
    const isHeard: unknown = memberIn(options, 'isHeard');
    const hasPage = typeof isHeard === 'function' && isHeard();
    if (isOutsider(run.command.context?.asker) && !hasPage) return refuseOutsider(run.command.action);
    const id = await remoteService.connect(socket, protocols, {
      ...(source && { source }),
      ...(retries !== undefined && { retries }),
    });
    return { success: true, data: id };
  };

  private readonly send: CommandHandler = async (data) => {
    await this.services.remoteService.send(socketIdOf(data, 'WebSocket send'), asWritten(data).message);
    return { success: true, data: null };
  };

  private readonly close: CommandHandler = (data) => {
    this.services.remoteService.close(socketIdOf(data, 'WebSocket close'));
    return { success: true, data: null };
  };

  private readonly clean: CommandHandler = (data) => {
    this.services.remoteService.clean(textIn(data, 'source') || refuseData('Source is required for remote.clean'));
    return { success: true, data: null };
  };

  readonly handlers = {
    [RemoteAction.DO]: verb(this.runAction),
    [RemoteAction.API]: verb(this.callServer, ASKS_ITSELF),
    [RemoteAction.CONNECT]: verb(this.connect),
    [RemoteAction.SEND]: verb(this.send),
    [RemoteAction.CLOSE]: verb(this.close),
    [RemoteAction.CLEAN]: verb(this.clean),
  };

  protected override refuse(action: string): CommandResult {
    return this.fail(action, new Error(`Unsupported remote action: ${action}`));
  }

  protected override fail(_action: string, cause: unknown): CommandResult {
    throw new CommandError(ACTION.ACTION_FAILED, `Remote action failed: ${messageOf(cause)}`, { originalError: cause });
  }

  /** An outside address that a stored action wants to be told. */
  private async sendCallback({ method, url, headers, payload }: PlainObject): Promise<CommandResult> {
    if (typeof url !== 'string') return refuseData('A callback needs a url');
    const verb = typeof method === 'string' ? method.toUpperCase() : 'POST';
    const request = { method: verb, uri: toAddress(url), headers: headersOf(headers), body: payload };
    await this.services.remoteService.callRaw(request, { skipAppAuth: true });
    return done({ action: RemoteAction.DO, callback: true });
  }

  private get socketHosts(): PlainObject {
    return getField(this.services.settingsService.getAPIs(), 'websocket', 'object') ?? {};
  }

  private socketOf(data: CommandData): string {
    const hostKey = textIn(data, 'hostKey');
    if (hostKey) return joinPath(hostUnder(this.socketHosts, hostKey), textIn(data, 'endpoint') ?? '');
    return (
      textIn(data, 'url') ||
      refuseData(
        'remote.connect requires either url (direct) or hostKey (+ optional endpoint, scoped to websocket hosts)',
      )
    );
  }

  /**
   * A socket opens with the cookies that the person has at its host, and speaks there in their name. So a page reaches
   * its own brand and where the product has its sockets, whatever card its data name.
   */
  private async isForAsker(socket: Address, { command }: CommandRun): Promise<boolean> {
    const { asker } = command.context ?? {};
    if (!isOutsider(asker)) return true;
    const program = (asker?.page && (await this.services.cardMasterService.findById(asker.page))) || undefined;
    const isProducts = Object.values(this.socketHosts).some((host) => isSameOrigin(socket, String(host)));
    return isProducts || isOfBrand(socket, program);
  }

  private addressOf(data: CommandData): Address {
    const [hostKey, endpoint] = [textIn(data, 'hostKey'), textIn(data, 'endpoint')];
    if (hostKey && endpoint) {
      const hosts = getField(this.services.settingsService.getAPIs(), 'host', 'object') ?? {};
      return toAddress(joinPath(hostUnder(hosts, hostKey), endpoint));
    }
    const url = readAddress(textIn(data, 'url') ?? '');
    // What is no whole address would lead to the product's own host.
    return url && isRemoteUrl(url)
      ? url
      : refuseData('Remote API requires either url (direct/external) or hostKey + endpoint (host-mapped)');
  }

  /**
   * What the brand has stored for a server. Nobody gets it who could have made up the command, and it
   * never travels in the clear.
   */
  private async keysFor(
    data: CommandData,
    { cardId, masterId }: { readonly cardId?: string; readonly masterId?: string },
    isOwn: boolean,
    address: string,
    run: CommandRun,
  ): Promise<PlainObject> {
    const provider = textIn(data, 'credentials');
    if (!provider) return {};
    if (!isOwn && (provider === OWN_PROVIDER || !isEncrypted(address))) return {};
    const { cardService, cardMasterService, cardRepository } = this.services;
    const card = cardId ? await cardRepository.findById(cardId) : null;
    const owner = card?.masterId ?? masterId;
    if (!owner || !(await run.admit('brandItself', { masterId: owner }))) return {};
    return card
      ? cardService.getCredentials(card.id, CredentialKind.REMOTE, provider)
      : cardMasterService.getCredentials(owner, CredentialKind.REMOTE, provider);
  }

  /** With a token of its own the card opens what is the card's. The person's would open everything. */
  private async tokenOf({ context: { card } }: CommandRun): Promise<PlainObject> {
    const keys =
      card && (await this.services.cardService.getCardCredentials(card.id, CredentialKind.REMOTE, OWN_PROVIDER));
    const token = getText(keys, 'Authorization');
    return token ? { Authorization: token } : {};
  }

  private async spotOf(cardId: string): Promise<object | undefined> {
    const { spotSessionManager } = this.services;
    const session = spotSessionManager.getShiftSession(cardId) ?? (await spotSessionManager.getActiveSession(cardId));
    return session && { ...session.spot, id: session.spot.placeId };
  }

  /** A brand's own system wants to know whose customer calls. */
  private tenantOf(data: CommandData, address: string, { context }: CommandRun): string | undefined {
    const given = textIn(data, 'tenant.code');
    if (given) return given;
    const crm = getText(this.services.settingsService.getAPIs(), 'host.crm');
    if (!crm || hostNameOf(crm) !== hostNameOf(address)) return undefined;
    if (!context.tenantCode)
      log.warn('remote.api.tenant.underived', { url: redactUrl(address), cardId: context.card?.id });
    return context.tenantCode;
  }

  private showLoading(): () => void {
    const correlationId = generateId();
    const request = { correlationId, message: translate('common.progress.loading'), blocking: true };
    this.publish(Events.UI_LOADING_SHOW, request, OWN_WORDS);
    return () => this.publish(Events.UI_LOADING_HIDE, { correlationId, success: true });
  }
}

const toAddress = (text: string): Address => readAddress(text) ?? refuseData('This is no address');

const hostNameOf = (address: string): string => /^[a-z]+:\/\/([^/:?#]+)/i.exec(address)?.[1]?.toLowerCase() ?? '';

function socketIdOf(data: CommandData, what: string): string {
  return textIn(data, 'id.id') ?? textIn(data, 'id') ?? refuseData(`${what} requires id to be a string`);
}

/** What the command adds can change neither the address that was looked at nor the method. */
function requestOf(data: CommandData, address: string): RemoteRequest {
  const extras = Object.entries(asWritten(data)).filter(
    ([name]) => !ABOUT.includes(name) && !ABOUT_TARGET.includes(name),
  );
  const method = (textIn(data, 'method') ?? refuseData('method is required')).toUpperCase();
  const uri =
    method === 'GET' ? withQuery(address, { ...(recordIn(data, 'body') ?? recordIn(data, 'params')) }) : undefined;
  return {
    ...Object.fromEntries(extras),
    method,
    uri: uri ?? address,
    body: uri ? undefined : asWritten(data).body,
    idempotencyKey: textIn(data, 'idempotencyKey'),
  };
}
