import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { getPartyServices, hasPartyServices } from '@/core/services';

/** Tells while the person has their wallet before them, with cards in it: what can wait for a quiet moment comes then. */
export function useRestingPlace(hasCards: boolean): void {
  useFocusEffect(
    useCallback(() => {
      if (!hasCards) return;
      getPartyServices().engageService.setResting(true);
      return () => {
        // A sign-out takes the screens away after the services.
        if (hasPartyServices()) getPartyServices().engageService.setResting(false);
      };
    }, [hasCards]),
  );
}
