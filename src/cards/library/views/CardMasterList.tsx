import type { ComponentProps, ReactElement, Ref } from 'react';
import type { FlatList } from 'react-native';
import Animated from 'react-native-reanimated';
import type { CardMasterThumbnail } from '@/cards/search/catalogue';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { CardMasterRow } from './CardMasterRow';

export interface CardMasterListProps
  extends Pick<ComponentProps<typeof Animated.FlatList>, 'onScroll' | 'onEndReached' | 'scrollEnabled'> {
  readonly ref?: Ref<FlatList<CardMasterThumbnail>>;
  readonly cards: readonly CardMasterThumbnail[];
  readonly header?: ReactElement;
  readonly onCardPress: (masterId: string) => void;
  /** Covered by what floats over the list. */
  readonly topInset: number;
  readonly bottomInset: number;
}

/** Cards that people can add, as lines; each line is drawn when it comes near. */
export function CardMasterList({
  ref,
  cards,
  header,
  onCardPress,
  topInset,
  bottomInset,
  ...scrolling
}: CardMasterListProps) {
  return (
    <Animated.FlatList
      ref={ref}
      data={cards}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <CardMasterRow masterId={item.id} onPress={onCardPress} />}
      ListHeaderComponent={header}
      initialNumToRender={12}
      windowSize={6}
      onEndReachedThreshold={0.5}
      scrollEventThrottle={16}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={{ paddingTop: topInset, paddingBottom: bottomInset }}
      {...SCROLLVIEW_PROPS}
      {...scrolling}
    />
  );
}
