import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

/** Whether people have asked their phone for surfaces through which nothing shines. */
export function useLessTransparency(): boolean {
  const [isWanted, setIsWanted] = useState(false);
  useEffect(() => {
    AccessibilityInfo.isReduceTransparencyEnabled().then(setIsWanted, () => undefined);
    const subscription = AccessibilityInfo.addEventListener('reduceTransparencyChanged', setIsWanted);
    return () => subscription.remove();
  }, []);
  return isWanted;
}
