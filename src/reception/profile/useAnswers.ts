import { type RefObject, useEffect, useMemo } from 'react';
import { getProfilePrefillData } from '@/cards/cardFormState';
import { getReceptionServices } from '@/core/services';
import type { FormHandle } from '@/forms/form/BaseForm';
import { profileDraft } from './profileDraft';

/** Whoever was interrupted finds their answers, saved or not; the number is always the proved one. */
export function useAnswers(form: RefObject<FormHandle | null>) {
  useEffect(
    () => form.current?.subscribe({ formState: { values: true }, callback: ({ values }) => profileDraft.keep(values) }),
    [form],
  );
  return useMemo(() => {
    const { personService, receptionService } = getReceptionServices();
    const mobile = receptionService.getState().phoneNumber;
    return { ...(profileDraft.read() ?? getProfilePrefillData(personService.getPerson())), mobile };
  }, []);
}
