/**
 * What a sheet shows to explain one permission of the phone, with the way to give it. The sheet
 * around it belongs to the caller, who also closes it.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { PermissionFeature } from '@/core/permissions/vocabulary';
import { type AccessRequest, usePermissionACL } from '@/settings/permissions/accessControl';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { SPACING } from '@/shared/ui/theme/tokens';
import { FEATURE_ICONS } from './featureIcons';
import { usePermissionPrompt } from './usePermissionPrompt';

const ICON_SIZE = { tesvo: 48, material: 40 };
const DISC_SIZE = 96;

export interface PermissionModalProps extends AccessRequest {
  readonly permission: PermissionFeature;
  /** A bottom sheet gives it to its content. */
  readonly safeAreaBottomInset?: number;
}

export function PermissionModal({ permission, role, widget, entity, safeAreaBottomInset = 0 }: PermissionModalProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { isBlocked, request, openSettings } = usePermissionPrompt(permission);
  const { hasAccess } = usePermissionACL();

  const feature = t(`permissions.prompt.names.${permission}`);
  const precise = t('permissions.prompt.precise');
  const [before = '', after] = t(`permissions.prompt.reasons.${permission}`, { precise }).split(precise);
  const icon = FEATURE_ICONS[permission];

  return (
    <View style={[styles.content, { paddingBottom: getBottomInsetPadding(safeAreaBottomInset, SPACING.xl) }]}>
      <View style={[styles.disc, { backgroundColor: colors.primary.subtle }]}>
        <OrvikIcon {...icon} size={ICON_SIZE[icon.type]} color="brand" />
      </View>
      <View style={styles.explanation}>
        <OrvikText size="heading3" weight="bold" accessibilityRole="header" style={styles.text}>
          {t('permissions.prompt.required', { feature })}
        </OrvikText>
        <OrvikText color="secondary" style={styles.text}>
          {before}
          {after !== undefined && (
            <OrvikText nested weight="600" color="brand">
              {precise}
            </OrvikText>
          )}
          {after}
          {!hasAccess({ role, widget, entity }) && `\n${t('permissions.prompt.extraAccess')}`}
        </OrvikText>
      </View>
      <OrvikButton
        variant="solid"
        style={styles.button}
        title={isBlocked ? t('permissions.openSettings') : t('permissions.prompt.allow', { feature })}
        onPress={isBlocked ? openSettings : request}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', gap: SPACING.xl, paddingTop: SPACING.lg, paddingHorizontal: SPACING.xl },
  explanation: { gap: SPACING.sm },
  disc: {
    alignItems: 'center',
    justifyContent: 'center',
    width: DISC_SIZE,
    height: DISC_SIZE,
    borderRadius: DISC_SIZE / 2,
  },
  text: { textAlign: 'center' },
  button: { alignSelf: 'stretch' },
});
