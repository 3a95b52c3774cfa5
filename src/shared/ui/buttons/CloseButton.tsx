import { memo } from 'react';
import { translate } from '@/core/i18n/translate';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import { IconButton, type IconButtonProps } from './IconButton';

export interface CloseButtonProps extends Omit<IconButtonProps, 'icon'> {
  readonly icon?: Partial<IconDescription>;
}

export const CloseButton = memo(function CloseButton({ icon, ...rest }: CloseButtonProps) {
  return (
    <IconButton
      variant="blur"
      size="sm"
      accessibilityLabel={translate('buttons.close')}
      {...rest}
      icon={{ name: 'close', type: 'material', color: 'secondary', ...icon }}
    />
  );
});
CloseButton.displayName = 'OrvikCloseButton';
