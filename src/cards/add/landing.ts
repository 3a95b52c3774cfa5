/**
 * A card that was just added flies from its screen to its row in the wallet. However that goes, the
 * wallet is shown, and everybody hears of the card once.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import type { MorphRect, MorphView } from '@/shared/ui/morph/context';
import { MORPH_DND_CONTEXT } from '@/shared/ui/morph/events';
import { activateForwardMorph } from '@/shared/ui/morph/orchestrator';
import type { CardFaceData } from '../CardFront';

const EMITTER = 'CardAddScreen';
/** The list answers sooner, if there is one. */
const ANSWERED_WITHIN_MS = 2000;
/** A flight whose end nobody reports. */
const LANDED_WITHIN_MS = 1500;

export interface Landing {
  readonly cardId: string;
  readonly cardMasterId: string;
  readonly cardCategories: readonly string[];
  /** Where the person came upon the card; "merge" for one that was there already. */
  readonly trigger?: string;
  readonly data: CardFaceData;
  readonly source: MorphView;
  readonly borderRadius: number;
  readonly showWallet: () => void;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.UI_CARD_LANDING_PREP_STARTED]: { cardId: string };
    [Events.CARD_ADD_COMPLETED]: Pick<Landing, 'cardId' | 'cardMasterId' | 'trigger'>;
  }
}

function announce({ cardId, cardMasterId, trigger }: Landing): void {
  globalEventEmitter.emit(Events.CARD_ADD_COMPLETED, { cardId, cardMasterId, trigger }, EMITTER);
  void getPartyServices().cardService.syncNow('Card');
}

/** Ends with the flight, or when one could have ended. */
function announceAfterFlight(landing: Landing): void {
  const finish = (): void => {
    clearTimeout(timer);
    release();
    announce(landing);
  };
  const timer = setTimeout(finish, LANDED_WITHIN_MS);
  const release = globalEventEmitter.on(Events.DND_RELEASED, ({ dndContext }) => {
    if (dndContext === MORPH_DND_CONTEXT) finish();
  });
}

export function landInWallet(landing: Landing): void {
  const { cardId, cardCategories, data, source, borderRadius, showWallet } = landing;
  const showPlainly = (): void => {
    showWallet();
    announce(landing);
  };
  let isAnswered = false;
  const fly = (targetRect: MorphRect | null): void => {
    if (isAnswered) return;
    isAnswered = true;
    clearTimeout(watchdog);
    if (!targetRect) {
      showPlainly();
      return;
    }
    activateForwardMorph({
      id: cardId,
      element: { elementType: 'card', payload: { data } },
      source,
      borderRadius,
      targetRect,
      readyStrategy: 'immediate',
      navigate: () => {
        showWallet();
        announceAfterFlight(landing);
      },
      onReducedMotionSkip: showPlainly,
    });
  };
  const watchdog = setTimeout(() => fly(null), ANSWERED_WITHIN_MS);
  globalEventEmitter.emit(Events.UI_CARD_LANDING_PREP_STARTED, { cardId }, EMITTER);
  globalEventEmitter.emit(Events.UI_CARD_LIST_PREPARE_FOR_LANDING, { cardId, cardCategories, callback: fly }, EMITTER);
}
