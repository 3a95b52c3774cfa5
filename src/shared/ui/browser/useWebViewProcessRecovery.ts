/**
 * The system ends the process of a page when memory is short; the page is then blank for good. It
 * is loaded again, a few times: a page that takes every new process down with it stays away.
 */
import { type RefObject, useCallback, useRef } from 'react';
import type { WebViewHandle } from '@/platform/webView/types';

const MOST_RELOADS = 3;

interface ProcessRecovery {
  readonly webViewRef: RefObject<WebViewHandle | null>;
  readonly onTerminated: (reason: unknown) => void;
  /** The page is being shown again. */
  readonly onRecover: () => void;
}

export function useWebViewProcessRecovery({ webViewRef, onTerminated, onRecover }: ProcessRecovery) {
  const reloads = useRef(0);
  return useCallback(
    (reason: unknown) => {
      onTerminated(reason);
      if (reloads.current >= MOST_RELOADS) return;
      reloads.current += 1;
      webViewRef.current?.reload();
      onRecover();
    },
    [webViewRef, onTerminated, onRecover],
  );
}
