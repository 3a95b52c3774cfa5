/** For a card that can be given away or kept. */
import { useState } from 'react';
import { Image, type ImageSourcePropType, Pressable, StyleSheet, View } from 'react-native';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { useTranslation } from '@/core/i18n/useTranslation';
import { IMAGES } from '@/shared/ui/images/pictures';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { chosenColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { StepComponent } from './StepComponent';

type Choice = 'share' | 'use';

interface Tile {
  readonly choice: Choice;
  readonly picture: ImageSourcePropType;
  readonly pictureSize: number;
  readonly label: TranslationKey;
}

const TILES: readonly Tile[] = [
  { choice: 'share', picture: IMAGES.GIFT_IMAGE, pictureSize: 35, label: 'card.shareOrKeep.sendAsGift' },
  { choice: 'use', picture: IMAGES.GIFT_USE_IMAGE, pictureSize: 40, label: 'card.shareOrKeep.forMyself' },
];

interface ShareOrUseStepProps {
  readonly onShare: () => unknown;
  readonly onUse: () => unknown;
}

export function ShareOrUseStep({ onShare, onUse }: ShareOrUseStepProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [chosen, choose] = useState<Choice>('share');
  const confirm =
    chosen === 'share'
      ? { title: t('card.shareOrKeep.share'), onPress: onShare }
      : { title: t('card.shareOrKeep.keep'), onPress: onUse };
  return (
    <StepComponent title={t('card.shareOrKeep.title')} message={t('card.shareOrKeep.message')} buttons={[confirm]}>
      <View accessibilityRole="radiogroup" style={[styles.row, { gap: spacing.md }]}>
        {TILES.map((tile) => (
          <ChoiceTile
            key={tile.choice}
            {...tile}
            isChosen={tile.choice === chosen}
            onPress={() => choose(tile.choice)}
          />
        ))}
      </View>
    </StepComponent>
  );
}

type ChoiceTileProps = Tile & { readonly isChosen: boolean; readonly onPress: () => void };

function ChoiceTile({ picture, pictureSize, label, isChosen, onPress }: ChoiceTileProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius, borderWidth } = useTheme();
  const frame = {
    borderWidth: borderWidth.xs,
    borderColor: isChosen ? chosenColor(colors) : colors.border.primary,
    borderRadius: borderRadius.lg,
    padding: spacing.md,
    gap: spacing.sm,
  };
  return (
    <Pressable accessibilityRole="radio" aria-checked={isChosen} onPress={onPress} style={[styles.tile, frame]}>
      <View style={styles.picture}>
        <Image
          source={picture}
          aria-hidden
          style={{ width: pictureSize, height: pictureSize, opacity: isChosen ? 1 : 0.3 }}
        />
      </View>
      <OrvikText size="caption2" color={isChosen ? 'brand' : 'secondary'} style={styles.label}>
        {t(label)}
      </OrvikText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  tile: { flex: 1, alignItems: 'center' },
  picture: { height: 40, justifyContent: 'center' },
  label: { textAlign: 'center' },
});
