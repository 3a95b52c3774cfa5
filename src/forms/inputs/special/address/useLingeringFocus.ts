/**
 * The focus of a field with a list under it. Who puts the keyboard away to see the list has not
 * left the field yet: the field ends the focus once its list has closed.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { InputProps } from '@/forms/inputs/kit/contract';

/** A tap on the list takes the focus first. */
const LEAVING_MS = 200;

export function useLingeringFocus({ onFocus, onBlur }: Pick<InputProps, 'onFocus' | 'onBlur'>) {
  const [isHeld, setHeld] = useState(false);
  const [isLeaving, setLeaving] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const tellBlur = useRef(onBlur);
  useEffect(() => {
    tellBlur.current = onBlur;
  });
  useEffect(() => () => clearTimeout(timer.current), []);

  const end = useCallback(() => {
    setLeaving(false);
    setHeld(false);
    tellBlur.current?.();
  }, []);

  return {
    isHeld,
    isLeaving,
    end,
    onFocus: (event?: unknown): void => {
      clearTimeout(timer.current);
      setLeaving(false);
      setHeld(true);
      onFocus?.(event);
    },
    onBlur: (): void => {
      clearTimeout(timer.current);
      timer.current = setTimeout(() => setLeaving(true), LEAVING_MS);
    },
  };
}
