import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect } from 'react';

/** Each says whether its screen is the one in front. */
const bars = new Set<() => boolean>();

/** A bar with buttons at the top of a screen, which nothing is to cover. */
export function useTopBar(isAtTop: boolean): void {
  const navigation = useContext(NavigationContext);
  useEffect(() => {
    if (!isAtTop) return;
    const isInFront = () => navigation?.isFocused() ?? true;
    bars.add(isInFront);
    return () => void bars.delete(isInFront);
  }, [isAtTop, navigation]);
}

export const hasTopBar = (): boolean => [...bars].some((isInFront) => isInFront());
