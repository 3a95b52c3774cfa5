/**
 * Shows the document that somebody is asked to agree to, and waits for the answer.
 *
 * Whoever asks always hears back: a question that another one replaces, or whose input goes away,
 * is answered with no. A form would wait for it for ever.
 */

import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { pageAddress } from '@/shared/ui/browser/pageAddress';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import type { BrowserPage } from '@/shared/ui/browser/types';

const log = logger('AgreementInput');

interface AgreementQuestion {
  readonly name?: string;
  readonly isAgreed: boolean;
  readonly onAgree: () => void;
  readonly url?: string;
  readonly title: string;
  readonly brandMasterId?: string;
  readonly toolbar: BrowserPage['toolbar'];
}

export function useAgreementRequest(question: AgreementQuestion): () => Promise<boolean> {
  const latest = useRef(question);
  const dismissPending = useRef<() => void>(undefined);
  useLayoutEffect(() => {
    latest.current = question;
  });
  useEffect(() => () => dismissPending.current?.(), []);

  return useCallback(async () => {
    const { name = '', isAgreed, url, title, brandMasterId, toolbar } = latest.current;
    if (isAgreed) return true;
    if (!url) {
      // Nobody has agreed to anything yet: the field's own check asks for the tick.
      log.warn(`No URL configured for field ${name}, skipping agreement request.`);
      return true;
    }
    dismissPending.current?.();
    const agreementId = `${name}-${Date.now()}`;
    return new Promise<boolean>((resolve) => {
      const answer = (hasAgreed: boolean) => {
        unsubscribe();
        dismissPending.current = undefined;
        if (hasAgreed) {
          latest.current.onAgree();
          // Known at once: the form may ask again before this input is drawn anew.
          latest.current = { ...latest.current, isAgreed: true };
        }
        resolve(hasAgreed);
      };
      const unsubscribe = globalEventEmitter.on(Events.AGREEMENT_RESULT, (event) => {
        if (event.agreementId === agreementId) answer(event.result === 'agree');
      });
      dismissPending.current = () => answer(false);
      showBrowser({
        url: pageAddress(url),
        title,
        brandMasterId,
        toolbar: { ...toolbar, preset: 'agreement', agreementId },
      });
    });
  }, []);
}
