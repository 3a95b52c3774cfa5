/** What the editor's buttons do to the picture, below it or, in a low window, beside it. */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { OrvikButtonProps } from '@/shared/ui/buttons/OrvikButton';
import { TabButton } from '@/shared/ui/buttons/TabButton';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CONTROLS_SIZE } from '../geometry/room';

interface EditorControlsProps {
  readonly isBeside: boolean;
  readonly isLoading: boolean;
  /** Undefined for a frame whose shape stays. */
  readonly isShapeFree?: boolean;
  readonly canTurn: boolean;
  readonly origin?: 'camera' | 'library';
  readonly onToggleShape: () => void;
  readonly onTurn: () => void;
  readonly onReset: () => void;
  readonly onAgain: () => void;
  readonly onClose: () => void;
  readonly onDone: () => Promise<void>;
}

export function EditorControls(props: EditorControlsProps) {
  const { isBeside, isLoading, isShapeFree, canTurn, origin } = props;
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const insets = useSafeAreaInsets();
  const tool = (icon: OrvikButtonProps['icon'], accessibilityLabel: string, onPress: () => void) => (
    <TabButton
      size="lg"
      icon={{ color: 'primary', ...icon, name: icon?.name ?? '' }}
      accessibilityLabel={accessibilityLabel}
      disabled={isLoading}
      onPress={onPress}
      allowConcurrent
      bypassThrottle
      style={styles.button}
    />
  );
  const above = (
    <>
      {tool({ name: 'restart-alt', type: 'material' }, t('imageEditor.reset'), props.onReset)}
      {origin
        ? tool(
            { name: origin === 'camera' ? 'camera' : 'picture' },
            t(origin === 'camera' ? 'imageEditor.takeAgain' : 'imageEditor.chooseAgain'),
            props.onAgain,
          )
        : null}
    </>
  );
  const below = (
    <>
      <TabButton
        icon={{ name: 'close', type: 'material', color: 'primary' }}
        accessibilityLabel={t('buttons.close')}
        onPress={props.onClose}
        style={styles.button}
      />
      {isShapeFree === undefined
        ? null
        : tool(
            { name: 'photo-crop', color: isShapeFree ? 'brand' : 'primary' },
            t(isShapeFree ? 'imageEditor.keepShape' : 'imageEditor.changeShape'),
            props.onToggleShape,
          )}
      {canTurn ? tool({ name: 'rotate-90-degrees-cw', type: 'material' }, t('imageEditor.turn'), props.onTurn) : null}
      <TabButton title={t('buttons.done')} disabled={isLoading} onPress={props.onDone} style={styles.button} />
    </>
  );
  if (isBeside) {
    const width = CONTROLS_SIZE + insets.right;
    return (
      <View style={[styles.beside, { width, paddingRight: insets.right, backgroundColor: colors.background.primary }]}>
        {above}
        {below}
      </View>
    );
  }
  return (
    <View style={styles.band} pointerEvents="box-none">
      <View style={[styles.row, { paddingLeft: spacing.md, paddingRight: spacing.lg }]} pointerEvents="box-none">
        {above}
      </View>
      <View
        style={[
          styles.row,
          {
            paddingHorizontal: spacing.md,
            marginTop: 0,
            height: CONTROLS_SIZE / 2 + (insets.bottom || spacing.md),
            paddingBottom: insets.bottom || spacing.md,
            backgroundColor: colors.background.primary,
          },
        ]}
      >
        {below}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  band: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  row: { height: CONTROLS_SIZE / 2, flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  beside: { position: 'absolute', top: 0, right: 0, bottom: 0, alignItems: 'center', justifyContent: 'space-evenly' },
  button: { height: 48, minHeight: 48, minWidth: 48 },
});
