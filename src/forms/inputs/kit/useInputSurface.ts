/** What an input opens over its form: once at a time. The input is told of the focus, in whatever way it ends. */
import { useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { useBrandMasterId } from '@/shared/ui/theme/ThemeProvider';
import type { InputProps } from './contract';

interface Given {
  /** The surface looks like the form around the input. */
  readonly masterId?: string;
  readonly onClose: () => void;
}

interface InputSurface {
  /** `show` answers with an id, by which `hide` finds it. */
  readonly open: (show: (given: Given) => Promise<string>, hide: (id: string) => void) => void;
  readonly close: () => void;
  readonly isOpen: () => boolean;
}

export function useInputSurface({ onFocus, onBlur }: Pick<InputProps, 'onFocus' | 'onBlur'>): InputSurface {
  const masterId = useBrandMasterId() ?? undefined;
  const latest = useRef({ masterId, onFocus, onBlur });
  useLayoutEffect(() => {
    latest.current = { masterId, onFocus, onBlur };
  });

  const surface = useMemo<InputSurface>(() => {
    let close: (() => void) | null = null;
    return {
      close: () => close?.(),
      isOpen: () => close !== null,
      open: (show, hide) => {
        if (close) return;
        const owner = latest.current;
        owner.onFocus?.({});
        const onClose = () => {
          close = null;
          latest.current.onBlur?.({});
        };
        const shown = show({ masterId: owner.masterId, onClose });
        close = () => void shown.then(hide);
      },
    };
  }, []);
  // What is chosen there would go nowhere.
  useEffect(() => surface.close, [surface]);
  return surface;
}
