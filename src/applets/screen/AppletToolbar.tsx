/** What the app offers around a brand's page: the way out, its start page and the bag of the card. */
import { useTranslation } from '@/core/i18n/useTranslation';
import { Toolbar, type ToolbarItem } from '@/shared/ui/scrolling/Toolbar';
import { BagButton } from './BagButton';

interface AppletToolbarProps {
  readonly canGoBack: boolean;
  /** Closes the page, in place of going back in its history. */
  readonly disableBack?: boolean;
  readonly hideHome?: boolean;
  readonly isScrollable: boolean;
  readonly bagQuantity?: number;
  readonly onBack: () => void;
  readonly onClose: () => void;
  readonly onHome?: () => void;
  /** Only for a page that works with a bag. */
  readonly onBagPress?: () => void;
  readonly onRefresh: () => void;
  readonly onHideToolbar: () => void;
  /** Only for a shop that the app can search. */
  readonly onSearch?: () => void;
}

export function AppletToolbar(props: AppletToolbarProps) {
  const {
    disableBack = false,
    hideHome = false,
    isScrollable,
    bagQuantity = 0,
    onBack,
    onClose,
    onHome,
    onBagPress,
    onRefresh,
  } = props;
  const canGoBack = props.canGoBack && !disableBack;
  const { t } = useTranslation();
  const items: ToolbarItem[] = [
    {
      id: 'close-back',
      position: 'left',
      icon: { name: canGoBack ? 'arrow_back_ios_new' : 'close', type: 'material' },
      accessibilityLabel: t(canGoBack ? 'buttons.back' : 'buttons.close'),
      accessibilityHint: canGoBack ? t('browser.holdToClose') : undefined,
      onPress: canGoBack ? onBack : onClose,
      onLongPress: canGoBack ? onClose : undefined,
      testID: canGoBack ? 'applet-toolbar-back' : 'applet-toolbar-close',
    },
    {
      id: 'home',
      position: 'center',
      visible: onHome !== undefined && !hideHome,
      icon: { name: 'storefront', type: 'material' },
      accessibilityLabel: t('browser.startPage'),
      onPress: onHome,
      testID: 'applet-toolbar-home',
    },
    {
      id: 'bag',
      position: 'center',
      visible: onBagPress !== undefined,
      render: () => <BagButton key="bag" quantity={bagQuantity} onPress={onBagPress} />,
    },
    {
      id: 'refresh',
      position: 'center',
      icon: { name: 'refresh', type: 'material' },
      accessibilityLabel: t('buttons.refresh'),
      onPress: onRefresh,
      testID: 'applet-toolbar-refresh',
    },
    {
      id: 'hide',
      position: 'center',
      visible: isScrollable,
      icon: { name: 'keyboard_double_arrow_down', type: 'material' },
      accessibilityLabel: t('browser.hideToolbar'),
      onPress: props.onHideToolbar,
      testID: 'applet-toolbar-hide',
    },
    {
      id: 'search',
      position: 'right',
      visible: props.onSearch !== undefined,
      icon: { name: 'search', type: 'material' },
      accessibilityLabel: t('widgets.search.placeholder'),
      onPress: props.onSearch,
      testID: 'applet-toolbar-search',
    },
  ];
  return <Toolbar variant="blur" items={items} />;
}
