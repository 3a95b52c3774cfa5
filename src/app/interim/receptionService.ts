/** Signing in with a one-time code, until onboarding is built: the same calls, in one step. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getCountry, getLanguage } from '@/core/locale/locale';
import { getText } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { decodeJWT } from '@/data/auth/jwt';
import type { RemoteService } from '@/remote/service';
import { getSyncEngine } from '@/remote/sync/models/models';

/** Lets listeners stop their animations before the mode ends. */
const ONE_FRAME_MS = 16;

export class ReceptionService {
  private verifyToken: string | null = null;

  constructor(
    private readonly remoteService: RemoteService,
    private readonly eventEmitter: EventBus,
  ) {}

  async sendVerificationCode(mobile: string): Promise<void> {
    const locale = { languages: [getLanguage()], country: getCountry() };
    const reply = await this.remoteService.call(
      'Accounts',
      'otp',
      { profile: { mobile }, options: { locale, channel: 'sms' } },
      { forceSignatureAuth: true },
    );
    this.verifyToken = getText(reply, 'verifyToken') ?? null;
  }

  async signIn(code: string): Promise<void> {
    const reply = await this.remoteService.call(
      'Accounts',
      'otpVerify',
      { verifyToken: this.verifyToken, code },
      { forceSignatureAuth: true, retry: false },
    );
    const token = getText(reply, 'token') ?? '';
    await this.remoteService.setAuthToken(token);
    const user = decodeJWT(token)?.user;
    const personId = getText(user, 'personId') ?? '';
    await getSyncEngine().sync('Person');
    this.eventEmitter.emit(Events.PERSON_AUTHENTICATED, { personId });
    this.eventEmitter.emit(Events.RECEPTION_WILL_COMPLETE, { userId: personId, journey: 'returning_user' });
    await delay(ONE_FRAME_MS);
    const context = { userId: personId, journey: 'returning_user', completedAt: Date.now() };
    this.eventEmitter.emit(Events.RECEPTION_COMPLETED, context);
  }
}

declare module '@/core/services' {
  interface ReceptionServices {
    receptionService: ReceptionService;
  }
}
