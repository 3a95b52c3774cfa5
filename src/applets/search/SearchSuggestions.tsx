/** What a shop suggests, above the field in which the person types. */
import type { ReactNode } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut, LinearTransition } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { BlurView } from '@/platform/blur';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { getElementBlurType } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import { hasSuggestions, type ProductSuggestion, type SuggestionState } from './suggestions';

const { HEIGHT } = TOOLBAR_CONSTANTS;
const PICTURE = 60;
/** Over the search field. */
const LEVEL = 30;
const BLUR = 80;

interface SearchSuggestionsProps {
  readonly suggestions: SuggestionState;
  readonly onSelectAddress: (url: string) => void;
  readonly onSelectSearch: (text: string) => void;
}

export function SearchSuggestions({ suggestions, onSelectAddress, onSelectSearch }: SearchSuggestionsProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius, mode } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { offsetStyle } = useKeyboard({ bottomInset: bottom });
  const { products, queries, collections, currency } = suggestions;
  if (!hasSuggestions(suggestions)) return null;

  const place = {
    left: spacing.md,
    right: spacing.md,
    bottom: (bottom || spacing.md) + HEIGHT + spacing.lg,
    maxHeight: 6 * HEIGHT,
    borderRadius: borderRadius.lg,
    backgroundColor: applyOpacity(colors.background.elevated, 0.5),
  };
  return (
    <Animated.View
      entering={FadeIn.duration(120)}
      exiting={FadeOut.duration(100)}
      layout={LinearTransition.duration(160)}
      style={[styles.panel, place, offsetStyle]}
      testID="applet-search-suggestions"
    >
      <BlurView
        blurType={getElementBlurType(mode)}
        blurAmount={BLUR}
        solidColor={colors.background.secondary}
        style={StyleSheet.absoluteFill}
      />
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={{ padding: spacing.md, gap: spacing.md }}>
        <Group title={t('widgets.search.products')}>
          {products.map((product) => (
            <Product
              key={product.url}
              product={product}
              currency={currency}
              onPress={() => onSelectAddress(product.url)}
            />
          ))}
        </Group>
        <Group title={t('widgets.search.suggestions')}>
          {queries.map(({ text }) => (
            <Line
              key={text}
              text={t('widgets.search.searchFor', { query: text })}
              onPress={() => onSelectSearch(text)}
            />
          ))}
        </Group>
        <Group title={t('widgets.search.collections')}>
          {collections.map(({ text, url }) => (
            <Line key={url} text={text} onPress={() => onSelectAddress(url)} />
          ))}
        </Group>
      </ScrollView>
    </Animated.View>
  );
}

function Group({ title, children }: { readonly title: string; readonly children: readonly ReactNode[] }) {
  if (children.length === 0) return null;
  return (
    <View>
      <OrvikText size="caption1" color="secondary" weight="bold" accessibilityRole="header" style={styles.capitals}>
        {title}
      </OrvikText>
      {children}
    </View>
  );
}

function Line({ text, onPress }: { readonly text: string; readonly onPress: () => void }) {
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={styles.line}>
      <OrvikText numberOfLines={1}>{text}</OrvikText>
    </Pressable>
  );
}

interface ProductProps {
  readonly product: ProductSuggestion;
  readonly currency?: string;
  readonly onPress: () => void;
}

function Product({ product: { title, price = '', imageUrl }, currency, onPress }: ProductProps) {
  const { colors, spacing, borderRadius } = useTheme();
  const amount = Number.parseFloat(price);
  const shownPrice = currency && Number.isFinite(amount) ? formatCurrencyDisplay(amount, currency) : price;
  const picture = { borderRadius: borderRadius.sm, backgroundColor: colors.background.secondary };
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={[styles.product, { gap: spacing.md, paddingVertical: spacing.xs }]}
    >
      {imageUrl ? (
        <View style={[styles.picture, picture]}>
          <CachedImage
            source={{ uri: imageUrl }}
            cacheProfile="web"
            resizeMode="cover"
            accessible={false}
            style={styles.fill}
          />
        </View>
      ) : null}
      <View style={styles.texts}>
        <OrvikText numberOfLines={2}>{title}</OrvikText>
        {shownPrice ? (
          <OrvikText size="body2" color="secondary">
            {shownPrice}
          </OrvikText>
        ) : null}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  panel: { position: 'absolute', zIndex: LEVEL, overflow: 'hidden' },
  capitals: { textTransform: 'uppercase' },
  line: { minHeight: 44, justifyContent: 'center' },
  product: { minHeight: 44, flexDirection: 'row', alignItems: 'center' },
  picture: { width: PICTURE, height: PICTURE, overflow: 'hidden' },
  fill: { width: '100%', height: '100%' },
  texts: { flex: 1 },
});
