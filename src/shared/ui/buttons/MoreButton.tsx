import { memo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import { NavButton, type NavButtonProps } from './NavButton';

interface MoreButtonProps extends Omit<NavButtonProps, 'icon'> {
  readonly icon?: Partial<IconDescription>;
}

export const MoreButton = memo(function MoreButton({ icon, ...rest }: MoreButtonProps) {
  const { t } = useTranslation();
  return (
    <NavButton
      variant="blur"
      accessibilityLabel={t('buttons.more')}
      {...rest}
      icon={{ name: 'more_horiz', type: 'material', ...icon }}
    />
  );
});
MoreButton.displayName = 'OrvikMoreButton';
