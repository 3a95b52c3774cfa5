import { NavigationContext } from '@react-navigation/native';
import { memo, useContext } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import { NavButton, type NavButtonProps } from './NavButton';

interface BackButtonProps extends Omit<NavButtonProps, 'icon'> {
  readonly icon?: Partial<IconDescription>;
}

/** Goes back one screen, unless the caller does something else instead. */
export const BackButton = memo(function BackButton({ onPress, color = 'primary', icon, ...rest }: BackButtonProps) {
  const { t } = useTranslation();
  const navigation = useContext(NavigationContext);
  const goBack = (event: GestureResponderEvent) => (onPress ? onPress(event) : navigation?.goBack());
  return (
    <NavButton
      testID="back-button"
      accessibilityLabel={rest.title || t('buttons.back')}
      {...rest}
      color={color}
      icon={{ name: 'arrow_back_ios_new', type: 'material', color: 'secondary', ...icon }}
      onPress={goBack}
    />
  );
});
BackButton.displayName = 'OrvikBackButton';
