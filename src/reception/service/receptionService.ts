/**
 * Onboarding's way to the outside: codes, the sign-in that an accepted code brings, and the end,
 * on which the app changes to the signed-in mode.
 *
 * The signed-in mode's services start while onboarding still runs, and bring a remote service of
 * their own that ends this mode's. So nothing here holds one: every call finds the present one.
 */

import {
  type CodeAnswer,
  type CodeOptions,
  type CodeRequestAnswer,
  createRemoteServiceAuthProvider,
  VerificationChannel,
  VerificationPurpose,
} from '@/account/oneTimeCode';
import { AppError, Source } from '@/core/errors/appError';
import { NETWORK, RECEPTION, UNKNOWN } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { phoneRateLimiter } from '@/core/phone/attempts';
import { isOver } from '@/core/time/period';
import { getText, type PlainObject } from '@/core/util/objects';
import { delay, isDoneWithin } from '@/core/util/timing';
import { decodeJWT } from '@/data/auth/jwt';
import { call, setAuthToken } from '@/remote/service';
import { getSyncEngine } from '@/remote/sync/models/models';
import type { DeviceCapabilityService } from '@/settings/capabilities/service';
import { type ReceptionChange, type ReceptionPatch, ReceptionStateMachine } from '../state/stateMachine';
import {
  type DeviceCapabilityEntry,
  type ReceptionPreferences,
  type ReceptionState,
  ReceptionStep,
  UserJourney,
} from '../state/steps';
import { createCardRegistrationProvider } from './cardRegistration';

const SOURCE = 'ReceptionService';
/** For as long, the way on leads to the code that was sent, not to a new one. */
const CODE_PENDING_MS = 60_000;
/** Nobody can do anything else meanwhile, and the wallet asks for the profile again. */
const PROFILE_PATIENCE_MS = 5000;
/** Lets listeners stop their animations before the mode ends. */
const ONE_FRAME_MS = 16;

/** What an earlier number has left; none of it holds for the next one. */
const OF_ANOTHER_NUMBER = {
  verificationAttempts: undefined,
  verificationStartedAt: undefined,
  lastVerificationAttemptAt: undefined,
  isPhoneVerified: undefined,
  userId: undefined,
  hasStartupCard: undefined,
  isNewUser: undefined,
  cardId: undefined,
  cardmasterId: undefined,
} satisfies ReceptionPatch;

export interface PhoneFacts {
  /** Digits with the country's code, without "+". */
  readonly phoneNumber: string;
  readonly phoneCountryCode?: string;
  readonly phoneRegionCode?: string;
}

export interface SignIn {
  readonly userId: string;
  readonly isReturning: boolean;
  readonly sync: CodeAnswer['sync'];
}

const log = logger(SOURCE);
const codes = createRemoteServiceAuthProvider({ call });

function required(change: ReceptionChange): ReceptionState {
  if (change.success) return change.newState;
  log.error('State change refused', { reason: change.error, errors: change.validationErrors });
  throw new Error(change.error);
}

/** Answers whose token it is; one of nobody signs nobody in. */
async function adoptToken(token: string): Promise<string> {
  const userId = getText(decodeJWT(token), 'user.personId');
  if (!userId) {
    const message = 'Missing personId in JWT';
    throw new AppError({ code: NETWORK.REQUEST_UNAUTHORIZED, source: Source.BACKEND, message });
  }
  await setAuthToken(token);
  return userId;
}

export class ReceptionService {
  private readonly machine: ReceptionStateMachine;
  private latestRequest: symbol | null = null;
  private completion: Promise<void> | null = null;

  constructor(
    private readonly eventEmitter: EventBus,
    private readonly capabilities: Pick<DeviceCapabilityService, 'getAllCapabilities'>,
  ) {
    this.machine = new ReceptionStateMachine(eventEmitter);
    this.machine.initialize();
  }

  getState(): ReceptionState {
    return this.machine.getCurrentState();
  }

  updateState(patch: ReceptionPatch): void {
    required(this.machine.updateState(patch));
  }

  transitionToStep(step: ReceptionStep, data?: ReceptionPatch): void {
    required(this.machine.transition(step, data));
  }

  reset(): void {
    this.machine.reset();
  }

  getPreferences(): ReceptionPreferences {
    return this.machine.getPreferences();
  }

  updatePreferences(preferences: Partial<ReceptionPreferences>): void {
    this.machine.updatePreferences(preferences);
  }

  /** A code for this very number is still on its way. */
  hasPendingCode(phoneNumber: string): boolean {
    const { verifyToken, otpExpiresAt = 0, phoneNumber: stored } = this.getState();
    return stored === phoneNumber && Boolean(verifyToken) && !isOver(otpExpiresAt);
  }

  /** Answers nothing when a later request has taken this one's place: its code counts then. */
  async sendVerificationCode(
    phone: PhoneFacts,
    channel: VerificationChannel = VerificationChannel.SMS,
    purpose: VerificationPurpose = VerificationPurpose.REGISTER,
    options?: CodeOptions,
  ): Promise<CodeRequestAnswer | null> {
    const request = Symbol(channel);
    this.latestRequest = request;
    const answer = await codes.requestVerificationCode({ mobile: phone.phoneNumber, channel, purpose, options });
    if (this.latestRequest !== request) return null;
    if (!answer.verifyToken) {
      const message = 'Missing verifyToken in response';
      throw new AppError({ code: UNKNOWN.UNKNOWN_GENERIC, source: Source.BACKEND, message });
    }
    // One that an earlier onboarding left at its end is put aside first.
    if (this.getState().currentStep === ReceptionStep.COMPLETE) this.machine.reset();
    this.updateState({
      ...(this.getState().phoneNumber !== phone.phoneNumber && OF_ANOTHER_NUMBER),
      ...phone,
      verifyToken: answer.verifyToken,
      otpExpiresAt: Date.now() + CODE_PENDING_MS,
      verificationChannel: answer.channel,
    });
    return answer;
  }

  /** Signs the person in. The code is used up by that, so its handle goes. */
  async verifyCode(code: string): Promise<SignIn> {
    const { verifyToken, phoneNumber } = this.getState();
    if (!verifyToken) {
      const message = 'Missing verifyToken in state';
      throw new AppError({ code: RECEPTION.ACCOUNT_VCODE_EXPIRED, source: Source.VALIDATION, message });
    }
    const { token, flow, sync } = await codes.verifyCode({ verifyToken, code });
    if (!token) {
      const message = 'No token in verify response';
      throw new AppError({ code: RECEPTION.CODE_INVALID, source: Source.BACKEND, message });
    }
    const userId = await adoptToken(token);
    if (phoneNumber) phoneRateLimiter.clearAttempts(phoneNumber);
    this.updateState({
      isPhoneVerified: true,
      userId,
      verifyToken: undefined,
      otpExpiresAt: undefined,
    });
    return { userId, isReturning: flow === 'login', sync };
  }

  /** For somebody whom a passkey has recognised. A number that was typed before may be another person's. */
  async signIn(token: string): Promise<void> {
    const userId = await adoptToken(token);
    // So may the one whose code is still being asked for.
    this.latestRequest = null;
    this.machine.reset();
    this.updateState({ userId });
  }

  /** For somebody new, whose profile is saved. */
  completeReceptionFlow(): Promise<void> {
    return this.completeOnce(async () => {
      const { userId } = this.getState();
      const deviceCapabilities = await this.getDeviceCapabilities();
      this.transitionToStep(ReceptionStep.COMPLETE, { deviceCapabilities, userId });
      await this.announceCompletion(this.getState().userJourney);
    });
  }

  /** Makes the newcomer a member of the brand that has sent them a card. They wait, so it is tried once. */
  async registerCard(id: string, profile: PlainObject, options: PlainObject): Promise<void> {
    await createCardRegistrationProvider(this.eventEmitter).registerCard({ cardId: id, profile, options });
  }

  /** For somebody who has an account: the profile comes from the server, now or later. */
  completeReceptionForReturningUser(): Promise<void> {
    return this.completeOnce(async () => {
      const { userId: personId } = this.getState();
      const [deviceCapabilities] = await Promise.all([
        this.getDeviceCapabilities(),
        isDoneWithin(PROFILE_PATIENCE_MS, getSyncEngine().sync('Person')).catch((cause: unknown) =>
          log.warn('Profile not synchronised yet', {}, cause),
        ),
      ]);
      this.updateState({ deviceCapabilities });
      this.eventEmitter.emit(Events.PERSON_AUTHENTICATED, { personId });
      await this.announceCompletion(UserJourney.RETURNING_USER);
    });
  }

  /** The mode ends once; a completion that failed can be tried again. */
  private completeOnce(complete: () => Promise<void>): Promise<void> {
    this.completion ??= complete().finally(() => {
      this.completion = null;
    });
    return this.completion;
  }

  private async announceCompletion(journey: UserJourney): Promise<void> {
    const { userId = '', phoneNumber, hasStartupCard = false, deviceCapabilities } = this.getState();
    const context = { userId, phoneNumber, journey, hasStartupCard, deviceCapabilities, completedAt: Date.now() };
    this.eventEmitter.emit(Events.RECEPTION_WILL_COMPLETE, { userId, journey }, SOURCE);
    await delay(ONE_FRAME_MS);
    this.eventEmitter.emit(Events.RECEPTION_COMPLETED, context, SOURCE);
    this.machine.forget();
  }

  private async getDeviceCapabilities(): Promise<Record<string, DeviceCapabilityEntry>> {
    try {
      const { capabilities } = await this.capabilities.getAllCapabilities();
      return Object.fromEntries(
        capabilities.map(({ name, support }) => [name, { category: name, available: support.length > 0, support }]),
      );
    } catch (cause) {
      log.warn('Failed to detect device capabilities', {}, cause);
      return {};
    }
  }
}

declare module '@/core/services' {
  interface ReceptionServices {
    receptionService: ReceptionService;
  }
}
