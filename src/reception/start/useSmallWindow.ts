import { useWindowSize } from '@/platform/windowSize';

/** Whether this is one of the smallest phones, on which pictures and figures give way to words. */
export function useSmallWindow(): { readonly isNarrow: boolean; readonly isLow: boolean } {
  const { width, height } = useWindowSize();
  return { isNarrow: width < 360, isLow: height < 640 };
}
