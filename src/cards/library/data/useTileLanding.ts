import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getCardDetailTargetRect } from '@/cards/cardGeometry';
import { measureSource } from '@/cards/list/landing';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { useWindowSize } from '@/platform/windowSize';
import type { MorphRect } from '@/shared/ui/morph/context';
import { getSourceRef } from '@/shared/ui/morph/sources';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.UI_CARD_LIB_PREPARE_FOR_LANDING]: {
      /** The tile's id among the places that cards fly from. */
      masterId: string;
      /** In window coordinates; null for a tile that can't be measured. */
      callback: (rect: MorphRect | null) => void;
    };
  }
}

const TILE_RADIUS = 12;
/** Below the search bar, where a card is expected whose tile isn't drawn. */
const DEFAULT_TOP = 120;

/** Tells screens above the library where a card has to land. */
export function useTileLanding(): void {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const window = useWindowSize();
  useEventSubscription(
    Events.UI_CARD_LIB_PREPARE_FOR_LANDING,
    async ({ masterId, callback }) => {
      if (!getSourceRef(masterId)) {
        callback({ ...getCardDetailTargetRect(window, top, theme), y: DEFAULT_TOP + top });
        return;
      }
      const place = await measureSource(masterId);
      callback(place && { ...place, borderRadius: TILE_RADIUS });
    },
    [theme, top, window],
  );
}
