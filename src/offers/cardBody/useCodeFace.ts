/**
 * Turns a card to its code and back, with the screen at its brightest meanwhile. However the code
 * goes away, the brightness goes back and whoever waits for the end hears of it.
 */
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { screenBrightness } from '@/platform/brightness';
import type { useFlip } from '@/shared/ui/motion/useFlip';
import { DURATION_ENTRANCE } from '@/shared/ui/theme/motion';

/** A copy: the record changes while its code is read. */
export interface ShownCode {
  readonly barcode: string;
  readonly barcodeType: string;
}

interface Waiting {
  readonly promise: Promise<void>;
  /** The card turns back already. A refusal can come before the code is drawn. */
  isEnding?: boolean;
  resolve(): void;
  reject(reason: Error): void;
}

const RAISE_MS = 150;
const LOWER_MS = 600;

function wait(): Waiting {
  let settle: Omit<Waiting, 'promise'> | undefined;
  const promise = new Promise<void>((resolve, reject) => {
    settle = { resolve, reject };
  });
  // Not everybody who shows a code wants to know how it ended.
  promise.catch(() => undefined);
  return { promise, resolve: () => settle?.resolve(), reject: (reason) => settle?.reject(reason) };
}

interface CodeFaceOptions {
  readonly offerId: string;
  readonly flip: Pick<ReturnType<typeof useFlip>, 'isFlipped' | 'flipToBack' | 'flipToFront'>;
  /** The card in front of the others. */
  readonly isActive: boolean;
  readonly onRedemptionActive?: (isActive: boolean) => void;
}

export function useCodeFace({ offerId, flip, isActive, onRedemptionActive }: CodeFaceOptions) {
  const [code, setCode] = useState<ShownCode | null>(null);
  const waiting = useRef<Waiting | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  const latest = useRef({ flip, onRedemptionActive });
  useLayoutEffect(() => {
    latest.current = { flip, onRedemptionActive };
  });

  /** Resolves when the person is done with the code, and fails when the card goes away before. */
  const showCode = useCallback((shown: ShownCode): Promise<void> => {
    if (waiting.current) return waiting.current.promise;
    clearTimeout(timer.current);
    waiting.current = wait();
    // At once: whoever has used the offer lets go of it now, and its place must not be taken before the code shows.
    latest.current.onRedemptionActive?.(true);
    setCode(shown);
    return waiting.current.promise;
  }, []);

  // The back has to be drawn with the code before it comes round.
  useLayoutEffect(() => {
    if (!code || !waiting.current || waiting.current.isEnding) return;
    latest.current.flip.flipToBack();
    screenBrightness.raise(1, RAISE_MS);
  }, [code]);

  const end = useCallback((isDone: boolean) => {
    const current = waiting.current;
    if (!current || current.isEnding) return;
    current.isEnding = true;
    screenBrightness.restore(isDone ? LOWER_MS : 0);
    const release = () => {
      waiting.current = null;
      latest.current.onRedemptionActive?.(false);
      if (isDone) current.resolve();
      else current.reject(new Error('The code is out of sight'));
    };
    if (!isDone) release();
    timer.current = setTimeout(() => {
      if (isDone) release();
      setCode(null);
    }, DURATION_ENTRANCE);
  }, []);

  const hideCode = useCallback(() => {
    if (!waiting.current) return;
    latest.current.flip.flipToFront();
    end(true);
  }, [end]);

  const wasActive = useRef(isActive);
  useEffect(() => {
    if (wasActive.current && !isActive && latest.current.flip.isFlipped) {
      latest.current.flip.flipToFront();
      end(false);
    }
    wasActive.current = isActive;
  }, [isActive, end]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: with another offer in its place the card has turned back
  useEffect(
    () => () => {
      clearTimeout(timer.current);
      setCode(null);
      if (!waiting.current) return;
      screenBrightness.restore(0);
      latest.current.onRedemptionActive?.(false);
      waiting.current.reject(new Error('The card is gone'));
      waiting.current = null;
    },
    [offerId],
  );

  return { code, showCode, hideCode };
}
