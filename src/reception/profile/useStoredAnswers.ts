import { useMemo } from 'react';
import { getProfilePrefillData } from '@/cards/cardFormState';
import { getReceptionServices } from '@/core/services';

/** Whoever was interrupted after saving finds the answers; the number is always the proved one. */
export function useStoredAnswers() {
  return useMemo(() => {
    const { personService, receptionService } = getReceptionServices();
    const mobile = receptionService.getState().phoneNumber;
    return { ...getProfilePrefillData(personService.getPerson()), mobile };
  }, []);
}
