/**
 * Asks for one permission of the phone: before the system does, to say what it is for, or after a
 * refusal, to ask again or lead to the settings. A permission that is given meanwhile, also in the
 * settings, closes it.
 */
import { useCallback, useEffect, useRef } from 'react';
import { translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import { useRealm } from '@/data/hooks/live';
import type { Permission } from '@/data/records/device/permission';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { usePermissionPrompt } from '@/shared/ui/permissions/usePermissionPrompt';
import { Dialog, type DialogButton } from './Dialog';

export type PermissionDialogMode = 'rationale' | 'recovery';

export interface PermissionDialogResult {
  readonly granted: boolean;
  readonly dismissed: boolean;
  readonly status: string;
}

export interface PermissionDialogOptions {
  readonly dismissable?: boolean;
  readonly mode?: PermissionDialogMode;
  /** Told whenever the dialog closes, whatever the answer. */
  readonly onDismiss?: () => void;
}

interface PermissionQuestionProps {
  /** Screen readers call the dialog's layer by it. */
  readonly title?: string;
  readonly permission: PermissionFeature;
  readonly dismissable?: boolean;
  readonly mode?: PermissionDialogMode;
  readonly onResult: (result: PermissionDialogResult) => void;
  readonly onClose: () => void;
}

function nameOf(t: typeof translate, permission: PermissionFeature, mode: PermissionDialogMode): string {
  const feature = t(`permissions.features.${permission}`);
  return t(mode === 'rationale' ? 'permissions.allow' : 'permissions.titleTemplate', { feature });
}

function PermissionQuestion({
  permission,
  dismissable = false,
  mode = 'recovery',
  onResult,
  onClose,
}: PermissionQuestionProps) {
  const { status, isGranted, isBlocked, check, request, openSettings } = usePermissionPrompt(permission);
  const { t } = useTranslation();
  const database = useRealm();
  const isSettled = useRef(false);

  const settle = useCallback(
    (result: PermissionDialogResult) => {
      if (isSettled.current) return;
      isSettled.current = true;
      onResult(result);
      onClose();
    },
    [onResult, onClose],
  );

  useEffect(() => {
    if (isGranted) settle({ granted: true, dismissed: false, status });
  }, [isGranted, status, settle]);

  const ask = async () => {
    const granted = await request();
    // What this component was drawn with is from before the answer.
    const stored = database.objects<Permission>('Permission').filtered('feature == $0', permission)[0];
    settle({ granted, dismissed: false, status: stored?.status ?? PermissionStatus.UNKNOWN });
  };
  const explain = async () => {
    const { status: current } = await check();
    const isOutOfReach = current === PermissionStatus.BLOCKED || current === PermissionStatus.UNAVAILABLE;
    return isOutOfReach ? openSettings() : ask();
  };

  const feature = t(`permissions.features.${permission}`);
  const texts =
    mode === 'rationale'
      ? {
          message:
            permission === PermissionFeature.LOCATION
              ? t('permissions.locationBenefitMessage')
              : t('permissions.allowAccess', { feature }),
          action: t('buttons.enable'),
        }
      : {
          message: t(`permissions.descriptions.${permission}`),
          action: isBlocked ? t('permissions.openSettings') : t('buttons.allow'),
        };

  const buttons: DialogButton[] = [
    {
      title: texts.action,
      color: 'brand',
      onPress: mode === 'rationale' ? explain : isBlocked ? openSettings : ask,
    },
  ];
  if (dismissable) {
    const cancel = () => settle({ granted: false, dismissed: true, status });
    buttons.unshift({ title: t('engagement.dialogs.notNow'), onPress: cancel });
  }

  return <Dialog title={nameOf(t, permission, mode)} message={texts.message} buttons={buttons} />;
}

function show(
  feature: PermissionFeature,
  { dismissable = false, mode = 'recovery', onDismiss }: PermissionDialogOptions = {},
): Promise<PermissionDialogResult> {
  return new Promise((resolve) => {
    void ModalManager.showModal({
      component: PermissionQuestion,
      props: { title: nameOf(translate, feature, mode), permission: feature, dismissable, mode, onResult: resolve },
      position: 'center',
      backdropDismiss: dismissable,
      onClose() {
        resolve({ granted: false, dismissed: true, status: PermissionStatus.UNKNOWN });
        onDismiss?.();
      },
    });
  });
}

export const PermissionDialog = { show, Component: PermissionQuestion };
