import { StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import { OrvikChipList, type OrvikChipListProps } from '@/shared/ui/controls/OrvikChipList';
import { FIXED_TOP_POSITION } from '@/shared/ui/theme/layout';

const LEVEL = 12;

interface CategoryChipsRowProps<Item>
  extends Pick<
    OrvikChipListProps<Item>,
    'keyExtractor' | 'isItemSelected' | 'onSelectionChange' | 'renderChip' | 'contentContainerStyle'
  > {
  readonly categoryChipData: OrvikChipListProps<Item>['data'];
  readonly selectedCategories: OrvikChipListProps<Item>['selectedItems'];
  /** The row lies right below it. */
  readonly headerHeight: number;
  /** By itself as high as its chips. */
  readonly height?: number;
  readonly onHeightChange?: (height: number) => void;
  readonly animatedStyle?: AnimatedStyle<ViewStyle>;
}

/** The categories of a list, over its content and below its header. */
export function CategoryChipsRow<Item>({
  categoryChipData,
  selectedCategories,
  headerHeight,
  height,
  onHeightChange,
  animatedStyle,
  ...chips
}: CategoryChipsRowProps<Item>) {
  return (
    <Animated.View
      pointerEvents="box-none"
      onLayout={onHeightChange && (({ nativeEvent }) => onHeightChange(nativeEvent.layout.height))}
      style={[FIXED_TOP_POSITION, styles.row, { top: headerHeight, height }, animatedStyle]}
    >
      <OrvikChipList {...chips} data={categoryChipData} selectedItems={selectedCategories} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ row: { zIndex: LEVEL, elevation: LEVEL, justifyContent: 'center' } });
