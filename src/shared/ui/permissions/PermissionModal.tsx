/**
 * No screen uses this yet: people are asked for permissions by `src/engagement/primers/primers.ts`.
 * What a sheet shows to explain one permission of the phone, with the way to give it. The sheet around it belongs to
 * the caller, who also closes it.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { PermissionFeature } from '@/core/permissions/vocabulary';
import { type AccessRequest, usePermissionACL } from '@/settings/permissions/accessControl';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { getBottomInsetPadding } from '@/shared/ui/theme/layout';
import { SPACING } from '@/shared/ui/theme/tokens';
import { usePermissionPrompt } from './usePermissionPrompt';

export interface PermissionModalProps extends AccessRequest {
  readonly permission: PermissionFeature;
  /** A bottom sheet gives it to its content. */
  readonly safeAreaBottomInset?: number;
}

export function PermissionModal({ permission, role, widget, entity, safeAreaBottomInset = 0 }: PermissionModalProps) {
  const { t } = useTranslation();
  const { isBlocked, request, openSettings } = usePermissionPrompt(permission);
  const { hasAccess } = usePermissionACL();

  const feature = t(`permissions.prompt.names.${permission}`);
  const precise = t('permissions.prompt.precise');
  const [before = '', after] = t(`permissions.prompt.reasons.${permission}`, { precise }).split(precise);

  return (
    <View style={[styles.content, { paddingBottom: getBottomInsetPadding(safeAreaBottomInset, SPACING.xl) }]}>
      <View style={styles.explanation}>
        <OrvikText size="heading2" weight="bold" color="emphasis" accessibilityRole="header">
          {t('permissions.prompt.required', { feature })}
        </OrvikText>
        <OrvikText color="secondary">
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
        title={isBlocked ? t('permissions.openSettings') : t('permissions.prompt.allow', { feature })}
        onPress={isBlocked ? openSettings : request}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  content: { gap: SPACING.xl, paddingTop: SPACING.xs, paddingHorizontal: SPACING.xl },
  explanation: { gap: SPACING.sm },
});
