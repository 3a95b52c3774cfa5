/**
 * The backdrop of a sheet or a dialog closes it, and screen readers have it as a button. Where the content has one for
 * that itself they would meet two of the same name: then the backdrop is for fingers alone.
 */
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';

const CloseButtonContext = createContext({ isThere: false, tell: (_isThere: boolean): void => undefined });

/** Around a backdrop and the content that lies over it. */
export function CloseButtonScope({ children }: { readonly children: ReactNode }) {
  const [isThere, tell] = useState(false);
  const value = useMemo(() => ({ isThere, tell }), [isThere]);
  return <CloseButtonContext value={value}>{children}</CloseButtonContext>;
}

/** For the content: whether it shows a button that closes it. */
export function useCloseButton(isShown: boolean): void {
  const { tell } = useContext(CloseButtonContext);
  useEffect(() => {
    if (!isShown) return;
    tell(true);
    return () => tell(false);
  }, [isShown, tell]);
}

/** What a backdrop that can be pressed is to screen readers. Keyboards have Escape for it. */
export function useBackdropRole() {
  const { t } = useTranslation();
  const { isThere } = useContext(CloseButtonContext);
  return isThere
    ? ({ accessible: false, 'aria-hidden': true, tabIndex: -1 } as const)
    : ({ accessibilityRole: 'button', accessibilityLabel: t('buttons.close'), tabIndex: -1 } as const);
}
