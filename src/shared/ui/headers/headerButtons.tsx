/** The buttons at both ends of a header: the way out, and what else a screen offers there. */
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
import { useTranslation } from '@/core/i18n/useTranslation';
import { NavButton, type NavButtonProps } from '@/shared/ui/buttons/NavButton';

/** A ready button or the settings of one. */
export type HeaderButton = ReactElement | NavButtonProps;

export interface WayOut {
  /** In place of going back; null where the person has to stay. */
  readonly onLeave?: (() => void) | null;
  /** Words in place of the arrow, where leaving drops what was typed. */
  readonly leaveTitle?: string;
  readonly isLeaveDisabled?: boolean;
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

/** Nothing where there is no way out. */
export function useWayOut(isClosed: boolean, { onLeave, leaveTitle, isLeaveDisabled }: WayOut): ReactNode {
  const { t } = useTranslation();
  const navigation = useContext(NavigationContext);
  const canGoBack = useCanGoBack();
  const leave = onLeave === undefined && canGoBack ? () => navigation?.goBack() : onLeave;
  if (!leave) return null;
  const shared = { onPress: leave, disabled: isLeaveDisabled };
  if (leaveTitle) return <NavButton title={leaveTitle} {...shared} />;
  return isClosed ? (
    <NavButton
      icon={{ name: 'close', type: 'material' }}
      accessibilityLabel={t('buttons.close')}
      testID="header-close-button"
      {...shared}
    />
  ) : (
    <NavButton
      icon={{ name: 'arrow_back_ios_new', type: 'material' }}
      accessibilityLabel={t('buttons.back')}
      testID="header-back-button"
      {...shared}
    />
  );
}

export const drawAction = (action: HeaderButton | undefined): ReactNode =>
  !action || isValidElement(action) ? action : <NavButton {...(action as NavButtonProps)} />;
