import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Toolbar, type ToolbarItem } from '@/shared/ui/scrolling/Toolbar';
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import type { BrowserToolbarSettings } from './types';

const { HEIGHT, ICON_SIZE } = TOOLBAR_CONSTANTS;
/** On the narrowest phones both buttons give way a little. */
const PILL = { containerStyle: { width: ICON_SIZE * 4, flexShrink: 1, height: HEIGHT, borderRadius: 99 } };
const GROUPS = { left: PILL, right: PILL };
const FILL = { flex: 1, height: HEIGHT, borderRadius: 99 };

interface AgreementToolbarProps extends Omit<BrowserToolbarSettings, 'preset' | 'agreementId' | 'mustRead'> {
  readonly agreeDisabled?: boolean;
  readonly onAgree: () => void;
  readonly onCancel: () => void;
  readonly onShare?: () => void;
  readonly onOpenInBrowser?: () => void;
}

export function AgreementToolbar({
  agreeText,
  cancelText,
  agreeDisabled = false,
  showShare = true,
  showOpenInBrowser = true,
  onAgree,
  onCancel,
  onShare,
  onOpenInBrowser,
}: AgreementToolbarProps) {
  const { t } = useTranslation();
  const items: ToolbarItem[] = [
    {
      id: 'cancel',
      position: 'left',
      render: () => (
        <OrvikButton
          key="cancel"
          size="sm"
          color="tertiary"
          title={cancelText?.trim() || t('buttons.cancel')}
          onPress={onCancel}
          style={FILL}
          testID="agreement-cancel"
        />
      ),
    },
    {
      id: 'share',
      position: 'center',
      visible: showShare && onShare !== undefined,
      icon: { name: 'share' },
      accessibilityLabel: t('browser.share'),
      onPress: onShare,
      testID: 'agreement-share',
    },
    {
      id: 'open-external',
      position: 'center',
      visible: showOpenInBrowser && onOpenInBrowser !== undefined,
      icon: { name: 'discover-outline' },
      accessibilityLabel: t('browser.openOutside'),
      onPress: onOpenInBrowser,
      testID: 'agreement-open-external',
    },
    {
      id: 'agree',
      position: 'right',
      render: () => (
        <OrvikButton
          key="agree"
          size="sm"
          title={agreeText?.trim() || t('buttons.agree')}
          disabled={agreeDisabled}
          onPress={onAgree}
          style={FILL}
          testID="agreement-agree"
        />
      ),
    },
  ];
  return <Toolbar items={items} groupStyles={GROUPS} />;
}
