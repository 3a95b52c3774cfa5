/**
 * Where a tapped card leads: to the screen that sells or presents it, to its brand's registration,
 * or to the screen where the person types it in.
 */
import { useNavigation } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import { Keyboard } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hasPreview, previewScreenOf } from '@/actions/command/invitation';
import { getCardDetailTargetRect } from '@/cards/cardGeometry';
import { getCardMasterPreviewData } from '@/cards/face/renderData';
import { buildCardRegistrationRequest, buildWelcomeOfferPayload } from '@/cards/registrationRequest';
import type { Qualification } from '@/cards/services/qualification';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { nextFrame } from '@/core/util/timing';
import { type CardMaster, isManagedCard } from '@/data/records/cards/cardMaster';
import { useWindowSize } from '@/platform/windowSize';
import { morphInteractionLock } from '@/shared/ui/morph/context';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { LibraryNavigation } from '../routes';
import { flyToAddScreen, type TappedTile } from './flyToAddScreen';
import { checkCardQualification, showRefusal } from './refusal';
import type { InteractionGate } from './useInteractionGate';

type SelectionSource = 'featured' | 'category' | 'search';
export type SelectCard = (masterId: string, source: SelectionSource, tile?: TappedTile) => Promise<void>;

const EMITTER = 'useCardSelection';
const log = logger(EMITTER);

async function findMaster(masterId: string): Promise<CardMaster | null> {
  const master = await getPartyServices().cardMasterService.findById(masterId);
  if (!master) void showErrorDialog({ message: translate('cardLibrary.unavailable'), buttons: 'ok' });
  return master;
}

/** Null when it could not be found out, which the person is told. */
async function askQualification(masterId: string, personId: string | undefined): Promise<Qualification | null> {
  if (!personId) {
    log.error('navigateToAddCard: personId is null — session/data missing', { masterId });
    const data = { cardId: masterId, timestamp: new Date().toISOString() };
    void showErrorDialog({ message: translate('err.card_data_missing'), support: { reason: 'card-session', data } });
    return null;
  }
  return checkCardQualification(masterId, personId);
}

function requestRegistration(cardMaster: CardMaster, personId: string, source: SelectionSource): void {
  const request = buildCardRegistrationRequest({
    cardId: cardMaster.id,
    masterId: cardMaster.id,
    personId,
    mode: 'add',
    cardMaster,
    trigger: `card_library_${source}`,
    cardData: getCardMasterPreviewData(cardMaster),
    welcomeOffer: buildWelcomeOfferPayload(cardMaster),
  });
  globalEventEmitter.emit(Events.CARD_REGISTRATION_REQUESTED, request, EMITTER);
}

export interface CardSelection {
  readonly select: SelectCard;
  /** Whether it is being found out where this card leads. */
  readonly isSelecting: (masterId: string) => boolean;
  /** The card of which that was so when the screen was last drawn. */
  readonly selectingId: string | null;
}

/** One selection at a time; with a `gate`, one for all that share it. */
export function useCardSelection(personId: string | undefined, gate?: InteractionGate): CardSelection {
  const navigation = useNavigation<LibraryNavigation>();
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const window = useWindowSize();
  const selecting = useRef<string>(null);

  /** Answers whether another screen opens. */
  const route = useCallback(
    async (masterId: string, source: SelectionSource, tile: TappedTile): Promise<boolean> => {
      const master = await findMaster(masterId);
      if (!master) return false;
      const morphId = tile.sourceId ?? `${source}:${masterId}`;
      const screen = previewScreenOf(master);
      if (screen) {
        const preview = { cardMasterId: masterId, trigger: source };
        if (screen === 'CardJoinScreen' && hasPreview(master)) {
          globalEventEmitter.emit(Events.CARDLIBRARY_PREVIEW_OPENED, preview, EMITTER);
        }
        navigation.navigate(screen, { masterId, source, morphId });
        return true;
      }

      const qualification = await askQualification(masterId, personId);
      if (!qualification || !personId) return false;
      if (!qualification.qualified) showRefusal(qualification);
      else if (isManagedCard(master)) requestRegistration(master, personId, source);
      else {
        const data = getCardMasterPreviewData(master);
        const params = { masterId, fromScreen: 'CardLibrary', source, morphId };
        flyToAddScreen({
          ...tile,
          sourceId: morphId,
          data,
          targetRect: getCardDetailTargetRect(window, top, theme, data.image),
          open: (hasFlown) =>
            navigation.navigate('CardAddScreen', {
              ...params,
              ...(hasFlown && { morphOnBack: true, ghostCardData: data }),
            }),
        });
        return true;
      }
      return false;
    },
    [navigation, personId, theme, top, window],
  );

  const select = useCallback<SelectCard>(
    async (masterId, source, tile = {}) => {
      if (selecting.current || (gate && !gate.tryBegin())) return;
      selecting.current = masterId;
      Keyboard.dismiss();
      let hasNavigated = false;
      try {
        if (source !== 'search') {
          globalEventEmitter.emit(Events.CARDLIBRARY_FEATURED_TAPPED, { masterId }, EMITTER);
        } else {
          // The screen grows as the keyboard goes.
          await nextFrame();
          await nextFrame();
        }
        hasNavigated = await route(masterId, source, tile);
      } finally {
        selecting.current = null;
        if (!hasNavigated && !morphInteractionLock.value) gate?.release();
      }
    },
    [gate, route],
  );
  const isSelecting = useCallback((masterId: string) => selecting.current === masterId, []);
  return { select, isSelecting, selectingId: selecting.current };
}
