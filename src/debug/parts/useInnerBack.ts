import { useEffect, useRef } from 'react';
import { backButton } from '@/platform/backButton';

/** While something is open inside a tab, the phone's back button closes that and not the whole dashboard. */
export function useInnerBack(isOpen: boolean, onBack: () => void): void {
  const latest = useRef(onBack);
  useEffect(() => {
    latest.current = onBack;
  });
  useEffect(() => {
    if (!isOpen) return;
    return backButton.watch(() => {
      latest.current();
      return true;
    });
  }, [isOpen]);
}
