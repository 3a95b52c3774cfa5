/** The gallery's page of the library's parts: with pictures, without them, and before they are known. */
import { View } from 'react-native';
import { EmptyPanel } from '@/cards/presentation/EmptyPanel';
import { facePicture } from '@/shared/ui/gallery/facePicture';
import type { FeaturedCard, FeaturedReason } from '../ranking/featured';
import { CategoryRow } from '../views/CategoryRow';
import { CustomCardInvitation } from '../views/CustomCardInvitation';
import { FeaturedCards } from '../views/FeaturedCards';
import { LibrarySkeleton } from '../views/LibrarySkeleton';

const card = (
  brandShort: string,
  featuredReason: FeaturedReason,
  colors?: readonly [string, string],
): FeaturedCard => ({
  id: brandShort,
  name: `${brandShort} Club`,
  brandShort,
  featuredReason,
  frontImageUrl: colors && facePicture(...colors).source.uri,
  imageWidth: 640,
  imageHeight: 400,
  createdAt: new Date(featuredReason === 'new' ? Date.now() : 0),
});

const CARDS = [
  card('Harbour Roastery', 'featured', ['#1f5f6b', '#e8b04a']),
  card('The Society of Friends of Unusually Long Names', 'new'),
  card('Corner Books', 'popular', ['#f4e6d0', '#c8553d']),
];
const CATEGORY = { key: 'dining', title: 'Food, drink and other things with a long name', tags: [] };
const nothing = () => undefined;

export default function Library() {
  return (
    <View>
      <FeaturedCards cards={CARDS} isScrollEnabled isPressDisabled={false} onCardPress={nothing} />
      <CategoryRow
        category={CATEGORY}
        results={CARDS}
        count={1234}
        isScrollEnabled
        isHeaderDisabled={false}
        onCardPress={nothing}
        onSeeAllPress={nothing}
      />
      <CustomCardInvitation onPress={nothing} />
      <View style={{ height: 420 }}>
        <LibrarySkeleton paddingTop={0} />
      </View>
      <EmptyPanel
        title="Can't find your card?"
        message="Add it yourself, with its number or code."
        action={{ title: 'Add your own card', onPress: nothing }}
        topInset={40}
        bottomInset={40}
      />
    </View>
  );
}
