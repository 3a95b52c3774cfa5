/** The person's cards, until the wallet is built. */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useCard, useEffectiveCards } from '@/data/hooks/cards';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTabBar } from '@/shared/ui/tabBar/useTabBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { EmptyState } from './EmptyState';

const CARD_RATIO = 1012 / 638;

export function WalletTab() {
  const { colors, spacing } = useTheme();
  const { top } = useSafeAreaInsets();
  const { t } = useTranslation();
  const { scrollHandler, bottomPadding } = useTabBar();
  const cardIds = useEffectiveCards().map(({ id }) => id);
  return (
    <Animated.FlatList
      data={cardIds}
      keyExtractor={(cardId) => cardId}
      renderItem={({ item }) => <CardRow cardId={item} />}
      onScroll={scrollHandler}
      // Keys can only scroll what they can reach, and the rows lead nowhere yet.
      tabIndex={0}
      ListHeaderComponent={
        <OrvikText size="display1" accessibilityRole="header" style={{ marginBottom: spacing.sm }}>
          {t('card.wallet')}
        </OrvikText>
      }
      ListEmptyComponent={<NoCards />}
      style={{ backgroundColor: colors.background.primary }}
      contentContainerStyle={[
        styles.list,
        {
          padding: spacing.lg,
          paddingTop: top + spacing.xl,
          paddingBottom: bottomPadding + spacing.xl,
          gap: spacing.md,
        },
      ]}
    />
  );
}

/** After a sign-in the cards are still on their way. */
function NoCards() {
  const { t } = useTranslation();
  const [isSynchronised, setSynchronised] = useState(false);
  useEventSubscription(Events.PARTY_CARD_RESTORATION_COMPLETED, () => setSynchronised(true));
  if (!isSynchronised) return <OrvikLoading status="loading" size="lg" style={styles.loading} />;
  return (
    <EmptyState icon="card-outline" title={t('card.empty.noCards.title')} text={t('card.empty.noCards.message')} />
  );
}

function CardRow({ cardId }: { readonly cardId: string }) {
  const { colors, spacing, borderRadius, size } = useTheme();
  const card = useCard(cardId);
  const master = useCardMaster(card?.masterId);
  const face = master?.images[card?.imageIndex ?? 0];
  const brand = master?.brand?.short || master?.name || '';
  const name = (master?.options?.customImage && card?.displayName) || brand;
  return (
    <View
      accessible
      accessibilityLabel={name}
      style={[
        styles.row,
        { gap: spacing.lg, padding: spacing.md, borderRadius: borderRadius.lg },
        { backgroundColor: colors.background.grouped },
      ]}
    >
      <Image
        source={face?.thumbnail || face?.front}
        accessibilityLabel=""
        transition={150}
        style={{
          width: size.m96,
          aspectRatio: CARD_RATIO,
          borderRadius: borderRadius.sm,
          backgroundColor: master?.brand?.color ?? colors.background.elevated,
        }}
      />
      <View style={styles.names}>
        <OrvikText size="title1" weight="bold" numberOfLines={1}>
          {name}
        </OrvikText>
        {master?.name && master.name !== name ? (
          <OrvikText size="caption2" color="secondary" numberOfLines={1}>
            {master.name}
          </OrvikText>
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flexGrow: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  loading: { flex: 1 },
  names: { flex: 1 },
});
