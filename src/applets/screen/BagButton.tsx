import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';

const { ICON_SIZE, HEIGHT_MULTIPLIER } = TOOLBAR_CONSTANTS;
const MOST_SHOWN = 99;

interface BagButtonProps {
  readonly quantity: number;
  readonly onPress?: () => void;
}

/** A toolbar's way to the bag, with how much is in it. */
export function BagButton({ quantity, onPress }: BagButtonProps) {
  const { t } = useTranslation();
  return (
    <View>
      <IconButton
        variant="clear"
        color="primary"
        icon={{ name: 'shopping-bag', size: ICON_SIZE }}
        size={ICON_SIZE * HEIGHT_MULTIPLIER}
        accessibilityLabel={quantity > 0 ? t('browser.bagWithCount', { count: quantity }) : t('widgets.bag')}
        onPress={onPress}
        testID="applet-toolbar-bag"
      />
      {quantity > 0 && (
        <View style={styles.badge} pointerEvents="none">
          <OrvikBadge color="error" size="xs" content={quantity > MOST_SHOWN ? `${MOST_SHOWN}+` : quantity} />
        </View>
      )}
    </View>
  );
}

/** Alone in its round pill the button would lose the corner of a badge further out. */
const styles = StyleSheet.create({ badge: { position: 'absolute', top: 5, right: 5 } });
