/** The buttons at both ends of a header: what the screen gives, or else the way back. */
import { NavigationContext } from '@react-navigation/native';
import {
  isValidElement,
  type ReactElement,
  type ReactNode,
  useCallback,
  useContext,
  useRef,
  useSyncExternalStore,
} from 'react';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { useTranslation } from '@/core/i18n/useTranslation';
import { NavButton, type NavButtonProps } from '@/shared/ui/buttons/NavButton';

export type HeaderVariant = 'screen' | 'pageSheet' | 'bottomSheet';

/** A ready button or the settings of one, which goes back unless it does something else; null for none. */
export type HeaderButton = ReactElement | NavButtonProps | null;

const CLOSE = 'close';
const BACK = 'arrow_back_ios_new';

/** What a button is called that shows one of these signs and no words. */
const SIGN_NAMES: ReadonlyMap<string | undefined, TranslationKey> = new Map([
  [CLOSE, 'buttons.close'],
  [BACK, 'buttons.back'],
]);

function settingsOf(button: HeaderButton | undefined): NavButtonProps | null {
  if (!button || isValidElement(button)) return null;
  return button.icon || button.title ? button : null;
}

/**
 * Whether there is a screen behind this one. A navigator answers for the screen in front, so one
 * that is covered keeps the answer that it got there.
 */
function useCanGoBack(): boolean {
  const navigation = useContext(NavigationContext);
  const known = useRef(false);
  const follow = useCallback(
    (tell: () => void) => navigation?.addListener('focus', tell) ?? (() => undefined),
    [navigation],
  );
  const read = () => {
    if (navigation?.isFocused()) known.current = navigation.canGoBack();
    return known.current;
  };
  return useSyncExternalStore(follow, read, read);
}

/** Outside a navigator there is no way back. */
export function useHeaderButtons(
  left: HeaderButton | undefined,
  right: HeaderButton | undefined,
  variant: HeaderVariant,
): { readonly left: ReactNode; readonly right: ReactNode } {
  const { t } = useTranslation();
  const navigation = useContext(NavigationContext);
  const goBack = navigation && (() => navigation.goBack());
  const leave = useCanGoBack() ? goBack : undefined;

  const draw = (settings: NavButtonProps, otherwise: (() => void) | undefined) => {
    const onPress = settings.onPress ?? otherwise;
    const name = SIGN_NAMES.get(settings.icon?.name);
    const label = settings.title || (name && t(name));
    return onPress ? <NavButton accessibilityLabel={label} {...settings} context={variant} onPress={onPress} /> : null;
  };
  const wayBack: NavButtonProps =
    variant === 'pageSheet'
      ? { icon: { name: CLOSE, type: 'material' }, testID: 'header-close-button' }
      : { icon: { name: BACK, type: 'material' }, testID: 'header-back-button' };

  const rightSettings = settingsOf(right);
  return {
    left: left === null || isValidElement(left) ? left : draw(settingsOf(left) ?? wayBack, leave),
    right: isValidElement(right) ? right : rightSettings && draw(rightSettings, goBack),
  };
}
