import { useTranslation } from '@/core/i18n/useTranslation';
import { Toolbar, type ToolbarItem } from '@/shared/ui/scrolling/Toolbar';

interface BrowserToolbarProps {
  readonly canGoBack: boolean;
  readonly isScrollable: boolean;
  readonly onBack: () => void;
  readonly onClose: () => void;
  readonly onShare: () => void;
  readonly onRefresh: () => void;
  readonly onOpenInBrowser: () => void;
  readonly onHideToolbar?: () => void;
}

export function BrowserToolbar(props: BrowserToolbarProps) {
  const { canGoBack, isScrollable, onBack, onClose, onShare, onRefresh, onOpenInBrowser, onHideToolbar } = props;
  const { t } = useTranslation();
  const items: ToolbarItem[] = [
    {
      id: 'close',
      position: 'left',
      visible: !canGoBack,
      icon: { name: 'close', type: 'material' },
      accessibilityLabel: t('buttons.close'),
      onPress: onClose,
      testID: 'browser-close',
    },
    {
      id: 'back',
      position: 'left',
      visible: canGoBack,
      icon: { name: 'arrow-back-ios-new', type: 'material' },
      accessibilityLabel: t('buttons.back'),
      accessibilityHint: t('browser.holdToClose'),
      onPress: onBack,
      onLongPress: onClose,
      testID: 'browser-back',
    },
    {
      id: 'share',
      position: 'center',
      icon: { name: 'share' },
      accessibilityLabel: t('browser.share'),
      onPress: onShare,
      testID: 'browser-share',
    },
    {
      id: 'open-external',
      position: 'center',
      icon: { name: 'discover-outline' },
      accessibilityLabel: t('browser.openOutside'),
      onPress: onOpenInBrowser,
      testID: 'browser-open-external',
    },
    {
      id: 'hide',
      position: 'center',
      visible: isScrollable && onHideToolbar !== undefined,
      icon: { name: 'keyboard-double-arrow-down', type: 'material' },
      accessibilityLabel: t('browser.hideToolbar'),
      onPress: onHideToolbar,
      testID: 'browser-hide',
    },
    {
      id: 'refresh',
      position: 'right',
      icon: { name: 'refresh', type: 'material' },
      accessibilityLabel: t('buttons.refresh'),
      onPress: onRefresh,
      testID: 'browser-refresh',
    },
  ];
  return <Toolbar variant="blur" items={items} />;
}
