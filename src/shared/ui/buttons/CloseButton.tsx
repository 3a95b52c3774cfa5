import { memo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import { IconButton, type IconButtonProps } from './IconButton';

interface CloseButtonProps extends Omit<IconButtonProps, 'icon' | 'accessibilityLabel'> {
  readonly accessibilityLabel?: string;
  readonly icon?: Partial<IconDescription>;
}

export const CloseButton = memo(function CloseButton({ icon, ...rest }: CloseButtonProps) {
  const { t } = useTranslation();
  return (
    <IconButton
      variant="blur"
      size="sm"
      accessibilityLabel={t('buttons.close')}
      {...rest}
      icon={{ name: 'close', type: 'material', color: 'secondary', ...icon }}
    />
  );
});
CloseButton.displayName = 'OrvikCloseButton';
