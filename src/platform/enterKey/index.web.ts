import { useEffect, useRef } from 'react';
import { inBrowser } from '../host';
import type { UseEnterKey } from './types';

export const useEnterKey: UseEnterKey = (onPress) => {
  const ref = useRef(null);
  const latest = useRef(onPress);
  useEffect(() => {
    latest.current = onPress;
  });
  useEffect(() => {
    const control: unknown = ref.current;
    if (!inBrowser || !(control instanceof HTMLElement)) return;
    // Browsers click a button for keys, and such a click has no count.
    const hear = ({ detail }: MouseEvent) => {
      if (detail === 0) latest.current?.();
    };
    control.addEventListener('click', hear);
    return () => control.removeEventListener('click', hear);
  }, []);
  return ref;
};
