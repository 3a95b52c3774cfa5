/** The way of a card out of the list and back into it, also when it was found by a search. */
import { useNavigation } from '@react-navigation/native';
import { type RefObject, useCallback } from 'react';
import type { FlatList } from 'react-native';
import { ALL_CARDS } from '@/cards/categories/categories';
import type { CardViewMode } from '@/cards/presentation/useCardViewModePersistence';
import { useWindowSize } from '@/platform/windowSize';
import type { CardListItem } from '../data/projection';
import type { useWalletCards } from '../data/useWalletCards';
import type { CardHints, WalletNavigation } from '../routes';
import { useLanding } from '../useLanding';
import type { useListSearch } from './useListSearch';
import { useRest } from './useRest';
import { useScrollRequests } from './useScrollRequests';

function hintsOf({ masterId, brandName, cardName, image, front }: CardListItem): CardHints {
  const { source, preview, irregularShape, transparency, width, height } = image;
  const { balance, balanceCurrency, balanceStyle } = front;
  const imageNaturalSize = width && height ? { width, height } : undefined;
  return {
    masterId,
    brandName,
    cardName,
    source,
    preview,
    irregularShape,
    transparency,
    imageNaturalSize,
    balance,
    balanceCurrency,
    balanceStyle,
  };
}

interface OpenCardOptions {
  readonly list: RefObject<FlatList<CardListItem> | null>;
  readonly wallet: Pick<ReturnType<typeof useWalletCards>, 'cards' | 'query' | 'categories' | 'hold' | 'release'>;
  readonly search: ReturnType<typeof useListSearch>;
  readonly viewMode: CardViewMode;
  /** What covers the top of the list. */
  readonly topInset: number;
  readonly showBars: () => void;
  /** The list is in front again and at rest. */
  readonly onReturn: () => void;
}

export function useOpenCard({ list, wallet, search, viewMode, topInset, showBars, onReturn }: OpenCardOptions) {
  const { cards, query, categories, hold, release } = wallet;
  const { isSearching } = search;
  const navigation = useNavigation<WalletNavigation>();
  const { height } = useWindowSize();

  const reveal = (cardId: string) => {
    search.close();
    // A small card doesn't fly home, which would bring the chosen category back.
    const target = isSearching && viewMode === 'small' ? ALL_CARDS : undefined;
    categories.reveal(cardId, isSearching && !target, target);
  };
  const showInList = useLanding({
    cards,
    isSearched: query !== '',
    reveal,
    getSight: () => ({ top: topInset, bottom: height }),
    scrollToIndex: async (index, isAtTop) => {
      if (isAtTop) list.current?.scrollToIndex({ index, animated: false, viewPosition: 0, viewOffset: topInset });
      else if (index > 1) list.current?.scrollToIndex({ index, animated: false, viewPosition: 0.5 });
      else list.current?.scrollToOffset({ offset: 0, animated: false });
    },
    hold,
    release,
  });
  const noteLanding = useScrollRequests({ list, cards, showBars });
  useRest({
    onReturn,
    onLanded: (cardId, isOut) => {
      // No finger is on a list that a card covers; on the way home one may be there again.
      release(isOut ? undefined : 'landing');
      if (!isOut) noteLanding(cardId);
      if (!isOut) categories.restore(cardId);
      else if (isSearching) reveal(cardId);
    },
  });

  return useCallback(
    (item: CardListItem, { useMorph }: { readonly useMorph: boolean } = { useMorph: false }) => {
      const cardId = item.id;
      if (!useMorph && isSearching) void showInList(cardId);
      const options = { animation: 'none', ...(useMorph && { gestureEnabled: false }) } as const;
      navigation.navigate('CardDetail', { ...hintsOf(item), cardId, morphOnBack: useMorph, options });
    },
    [isSearching, navigation, showInList],
  );
}
