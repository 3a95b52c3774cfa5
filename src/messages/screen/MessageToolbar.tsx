import { BagButton } from '@/applets/screen/BagButton';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Toolbar } from '@/shared/ui/scrolling/Toolbar';

interface MessageToolbarProps {
  readonly bagQuantity: number;
  readonly onBagPress: () => void;
  readonly onHideToolbar?: () => void;
  /** There is something below it to be seen. */
  readonly isScrollable?: boolean;
}

export function MessageToolbar({ bagQuantity, onBagPress, onHideToolbar, isScrollable = false }: MessageToolbarProps) {
  const { t } = useTranslation();
  return (
    <Toolbar
      variant="blur"
      items={[
        {
          id: 'bag',
          position: 'center',
          render: () => <BagButton key="bag" quantity={bagQuantity} onPress={onBagPress} />,
        },
        {
          id: 'hide',
          position: 'center',
          visible: isScrollable && onHideToolbar !== undefined,
          icon: { name: 'keyboard_double_arrow_down', type: 'material' },
          accessibilityLabel: t('browser.hideToolbar'),
          onPress: onHideToolbar,
          testID: 'message-toolbar-hide',
        },
      ]}
    />
  );
}
