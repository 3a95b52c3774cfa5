import { memo } from 'react';
import { translate } from '@/core/i18n/translate';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import { NavButton, type NavButtonProps } from './NavButton';

export interface MoreButtonProps extends Omit<NavButtonProps, 'icon'> {
  readonly icon?: Partial<IconDescription>;
}

export const MoreButton = memo(function MoreButton({ icon, ...rest }: MoreButtonProps) {
  return (
    <NavButton
      variant="blur"
      accessibilityLabel={translate('buttons.more')}
      {...rest}
      icon={{ name: 'more_horiz', type: 'material', ...icon }}
    />
  );
});
MoreButton.displayName = 'OrvikMoreButton';
