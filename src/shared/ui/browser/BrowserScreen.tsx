/** The browser as a screen of the stack: pages of widgets, and whatever is opened by a link. */

import { useNavigation, useRoute } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { BrandTheme } from '@/shared/ui/theme/ThemeProvider';
import { BrowserScreenContent } from './BrowserScreenContent';
import { pageAddress } from './pageAddress';
import type { BrowserPage } from './types';

interface BrowserParams extends Omit<BrowserPage, 'url'> {
  readonly url: string;
  readonly brandMasterId?: string;
  /** Another key is another page, also when the address is the same. */
  readonly key?: string;
}

export function BrowserScreen() {
  const navigation = useNavigation();
  const { brandMasterId, key, url, ...page } = useRoute().params as BrowserParams;
  const goBack = useRef<() => void>(undefined);
  const close = useCallback(() => {
    if (navigation.canGoBack()) navigation.goBack();
  }, [navigation]);
  useScreenBackHandler({ onBack: () => goBack.current?.() });
  const content = (
    <BrowserScreenContent
      key={key}
      {...page}
      url={pageAddress(url)}
      brandMasterId={brandMasterId}
      onClose={close}
      onBackChange={(next) => {
        goBack.current = next;
      }}
    />
  );
  return brandMasterId ? <BrandTheme masterId={brandMasterId}>{content}</BrandTheme> : content;
}
