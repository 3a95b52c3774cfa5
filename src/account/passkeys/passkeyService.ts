/**
 * Makes passkeys for a signed-in person, and signs a returning one in with them. Whoever needs it
 * makes one, initialises it and disposes it after the operation.
 */
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { PASSKEY, Service } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { base64urlToText } from '@/core/util/base64url';
import { getField, getText, getValue, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import { decodeJWT } from '@/data/auth/jwt';
import { BaseService } from '@/data/repositoryBase/baseService';
import { deviceFacts } from '@/platform/device';
import type { Assertion, PasskeyCreation, Requirement } from '@/platform/passkeys/types';
import { withPatience } from '@/remote/api/patience';
import type { RemoteService } from '@/remote/service';
import { getPasskeyConfig, type PasskeyConfig } from './config';
import { toPasskeyError } from './failures';
import {
  clearAllCredentialMappings,
  findCredentials,
  getAccountIdForCredential,
  getAllUserIdsFromStorage,
  hasAvailablePasskeys,
  readMappings,
  removeCredentialMapping,
  storeCredentialMapping,
} from './mappings';
import { authenticatePasskey, registerPasskey } from './webAuthn';

interface PasskeyRegistration {
  readonly success: boolean;
  readonly credentialId: string;
}

interface PasskeySignIn {
  readonly success: boolean;
  readonly accountId: string;
  /** Belongs to that account; the caller signs in with it. */
  readonly token?: string;
  /** The rows that came along; they are stored already. */
  readonly sync: readonly PlainObject[];
}

export interface PasskeySignInOptions {
  /** Asks the phone although no passkey is known to be here. */
  readonly skipAvailabilityCheck?: boolean;
  /** Accounts whose passkeys will do. */
  readonly userIds?: readonly string[];
  readonly userVerification?: Requirement;
  /** For each answer of the server. The time that the person takes on the phone's sheet doesn't count. */
  readonly patienceMs?: number;
}

type PasskeyRemote = Pick<RemoteService, 'call'>;

const failure = (code: string, source: Source, message?: string) => new AppError({ code, source, message });

const algorithmsOf = (list: readonly unknown[] | undefined): PasskeyCreation['pubKeyCredParams'] | undefined =>
  list?.filter(isObject).flatMap(({ alg }) => (typeof alg === 'number' ? [{ type: 'public-key', alg }] : []));

export class PasskeyService extends BaseService {
  private operationInProgress = false;

  constructor(
    private readonly eventEmitter: EventBus,
    private readonly remoteService: PasskeyRemote,
    private readonly config: PasskeyConfig,
  ) {
    super('PasskeyService', ['RemoteService', 'EventEmitter']);
  }

  protected onInitialize(): void {}

  protected onDispose(): void {
    this.operationInProgress = false;
  }

  /** For the signed-in person's own account. */
  register({ userId }: { readonly userId: string }): Promise<PasskeyRegistration> {
    return this.safeExecute(() => this.once(() => this.registerOnce(userId)), 'register');
  }

  /** Takes the account's passkey from this phone, and first its use from the server. */
  remove({ userId }: { readonly userId: string }): Promise<void> {
    return this.safeExecute(
      () =>
        this.once(async () => {
          for (const credentialId of await findCredentials(userId)) await this.removeOne(userId, credentialId);
        }),
      'remove',
    );
  }

  /** All that the server accepts for the account, also those that other phones have made. */
  listCredentials(userId: string): Promise<PlainObject[]> {
    return this.safeExecute(async () => {
      const answer = await this.remoteService.call('Accounts', 'listPasskeys', { userId });
      return objectsIn(Array.isArray(answer) ? answer : getValue(answer, 'credentials'));
    }, 'listCredentials');
  }

  removeCredential(userId: string, credentialId: string): Promise<boolean> {
    return this.safeExecute(() => this.removeOne(userId, credentialId), 'removeCredential');
  }

  private async removeOne(userId: string, credentialId: string): Promise<boolean> {
    const answer = await this.remoteService.call('Accounts', 'removePasskey', { userId, credentialId });
    if (getField(answer, 'success', 'flag') !== true) return false;
    await removeCredentialMapping(credentialId);
    this.eventEmitter.emit(Events.PASSKEY_DELETED, { userId, credentialId });
    return true;
  }

  /** Whose passkeys are on this phone, by their ids. */
  getLocalMappings(): Promise<PlainObject> {
    return this.safeExecute(async () => ({ ...(await readMappings()) }), 'getLocalMappings');
  }

  /** Answers whose passkey it was; signing in is the caller's. */
  authenticate(options: PasskeySignInOptions = {}): Promise<PasskeySignIn> {
    return this.safeExecute(() => this.once(() => this.authenticateOnce(options)), 'authenticate');
  }

  /** The phone shows one sheet at a time. */
  private async once<Result>(operation: () => Promise<Result>): Promise<Result> {
    if (this.operationInProgress) throw failure(PASSKEY.PASSKEY_IN_PROGRESS, Source.DEVICE);
    this.operationInProgress = true;
    try {
      return await operation();
    } finally {
      this.operationInProgress = false;
    }
  }

  private async registerOnce(userId: string): Promise<PasskeyRegistration> {
    const question = await this.remoteService.call('Accounts', 'registerPasskeyInit', { userId });
    this.logAttempt('passkey.register.attempt', { rpName: this.config.rpName });
    const attestation = await this.askPhone('registration', () =>
      registerPasskey({
        challenge: getText(question, 'challenge') ?? '',
        user: {
          id: getText(question, 'user.id') ?? '',
          name: getText(question, 'user.name') ?? '',
          displayName: getText(question, 'user.displayName') ?? '',
        },
        pubKeyCredParams: algorithmsOf(getField(question, 'pubKeyCredParams', 'list')),
        timeout: getField(question, 'timeout', 'number'),
        excludeCredentials: getField(question, 'excludeCredentials', 'list'),
      }),
    );
    const attestationResponse = {
      ...attestation,
      transports: attestation.response.transports ?? this.config.validTransports,
    };
    const answer = await this.refusable(() =>
      this.remoteService.call('Accounts', 'registerPasskeyComplete', { userId, attestationResponse }),
    );
    const success = getField(answer, 'verified', 'flag') === true;
    const credentialId = getText(answer, 'credentialId') ?? attestation.id;
    if (success) {
      await storeCredentialMapping(credentialId, userId);
      const deviceName = await deviceFacts.deviceName();
      this.eventEmitter.emit(Events.PASSKEY_MAPPING_STORED, { credentialId, accountId: userId, deviceName });
    }
    this.eventEmitter.emit(Events.PASSKEY_REGISTRATION_SUCCESS, { userId, credentialId, success });
    return { success, credentialId };
  }

  private async authenticateOnce(options: PasskeySignInOptions): Promise<PasskeySignIn> {
    if (!options.skipAvailabilityCheck && !(await hasAvailablePasskeys())) {
      throw failure(PASSKEY.PASSKEY_NOT_REGISTERED, Source.DEVICE);
    }
    const known = options.userIds ?? (await getAllUserIdsFromStorage());
    // Of several accounts the person chooses on the phone's sheet, so the server is told none.
    const userIds = options.userIds || known.length === 1 ? known : [];
    const whose = userIds.length > 0 ? { userIds } : {};
    const question = await this.ask('authenticatePasskeyInit', whose, options);
    const assertion = await this.askForAssertion(question, options);
    const accountId = await this.resolveAccountId(assertion);
    const assertionResponse = { ...assertion, transports: this.config.validTransports };
    const proof = { userId: accountId, assertionResponse, challengeId: getText(question, 'challengeId') };
    const answer = await this.ask('authenticatePasskeyComplete', proof, options);
    const success = getField(answer, 'verified', 'flag') === true;
    const token = getText(answer, 'token');
    if (success && token) this.requireTokenOf(accountId, token);
    const outcome = { userId: accountId, credentialId: assertion.id, success };
    this.eventEmitter.emit(Events.PASSKEY_AUTH_SUCCESS, outcome, this.name);
    return { success, accountId, token, sync: objectsIn(getValue(answer, 'sync')) };
  }

  private ask(
    name: 'authenticatePasskeyInit' | 'authenticatePasskeyComplete',
    body: PlainObject,
    { patienceMs }: PasskeySignInOptions,
  ): Promise<unknown> {
    return withPatience((signal) => {
      // Nobody is signed in yet: the installation signs.
      const options = { forceSignatureAuth: true, signal };
      return this.refusable(() => this.remoteService.call('Accounts', name, body, options));
    }, patienceMs);
  }

  private async askForAssertion(question: unknown, { userVerification }: PasskeySignInOptions): Promise<Assertion> {
    const allowCredentials = getField(question, 'allowCredentials', 'list');
    this.logAttempt('passkey.authenticate.attempt', { allowCredentialsCount: allowCredentials?.length ?? 0 });
    return this.askPhone('authentication', () =>
      authenticatePasskey({
        challenge: getText(question, 'challenge') ?? '',
        timeout: getField(question, 'timeout', 'number'),
        allowCredentials,
        userVerification,
      }),
    );
  }

  /** By the phone's own notes, else by what the passkey itself says. */
  private async resolveAccountId({ id, response }: Assertion): Promise<string> {
    const known = await getAccountIdForCredential(id);
    if (known) return known;
    let accountId = '';
    try {
      accountId = base64urlToText(response.userHandle ?? '');
      if (accountId) await storeCredentialMapping(id, accountId);
    } catch (cause) {
      this.logger.warn('Failed to decode userHandle', {}, cause);
    }
    if (!accountId) throw failure(PASSKEY.PASSKEY_MAPPING_NOT_FOUND, Source.DEVICE);
    return accountId;
  }

  /** A token of anybody else would open their wallet to this person. */
  private requireTokenOf(accountId: string, token: string): void {
    if (getText(decodeJWT(token), 'user.accountId') === accountId) return;
    throw failure(
      PASSKEY.PASSKEY_CREDENTIAL_MISMATCH,
      Source.BACKEND,
      'The token is not of the account that was asked',
    );
  }

  private async askPhone<Answer>(operation: string, sheet: () => Promise<Answer>): Promise<Answer> {
    try {
      return await sheet();
    } catch (cause) {
      throw toPasskeyError(cause, operation, this.eventEmitter);
    }
  }

  /** What this phone noted is of no use once the server has given the passkey up. */
  private async refusable(call: () => Promise<unknown>): Promise<unknown> {
    try {
      return await call();
    } catch (cause) {
      if (toAppError(cause).code !== Service.PASSKEY.INVALID_PASSKEY) throw cause;
      this.logger.warn('Backend credential mismatch - clearing local mappings');
      await clearAllCredentialMappings();
      throw failure(PASSKEY.PASSKEY_CREDENTIAL_MISMATCH, Source.BACKEND);
    }
  }

  private logAttempt(message: string, facts: PlainObject): void {
    const { packageId, appVersion, buildNumber, platform, osVersion } = deviceFacts;
    const build = {
      packageName: packageId,
      versionName: appVersion,
      buildNumber,
      platform,
      platformVersion: osVersion,
    };
    this.logger.info(message, { rpId: this.config.rpId, ...facts, ...build });
  }
}

export const createPasskeyService = (eventEmitter: EventBus, remoteService: PasskeyRemote): PasskeyService =>
  new PasskeyService(eventEmitter, remoteService, getPasskeyConfig());

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.PASSKEY_REGISTRATION_SUCCESS]: { userId: string; credentialId: string; success: boolean };
    [Events.PASSKEY_MAPPING_STORED]: { credentialId: string; accountId: string; deviceName: string };
    [Events.PASSKEY_AUTH_SUCCESS]: { userId: string; credentialId: string; success: boolean };
    [Events.PASSKEY_DELETED]: { userId: string; credentialId: string };
  }
}
