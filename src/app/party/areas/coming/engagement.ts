import type { engagementCallbacks } from '@/engagement/answers';
import type { Anything } from './refusals';

interface Presenter {
  readonly navigation: object;
  readonly callbacks: ReturnType<typeof engagementCallbacks>;
}

export const engageService = {
  setPresenter: (_presenter: Presenter): void => undefined,
  start: (): void => undefined,
  nextEngage: async (..._given: Anything) => ({ success: false, reason: 'not_available' }),
  queueEngage: (..._given: Anything): void => undefined,
  isEngaging: (): boolean => false,
  clearUpdateDismissal: (): void => undefined,
  triggerDeferredDiscovery: (): void => undefined,
  /** The card on screen, whose pop-ups come first; none when it leaves. */
  setFocusedCard: (_cardId?: string): void => undefined,
};

declare module '@/core/services' {
  interface PartyServices {
    engageService: typeof engageService;
  }
}
