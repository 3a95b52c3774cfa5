/**
 * Submits a form: first everything that the person can put right, then the agreements one by one,
 * so that nobody reads terms for a form that does not hold, then all of it once more.
 */
import { useCallback, useMemo, useRef } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import { Keyboard } from 'react-native';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import { toSentValue } from '@/forms/validation/schemaValidator';
import { WARNINGS_KEY } from '@/forms/values/formValues';
import type { AgreementHandle, AgreementRegistry } from './formScope';
import type { SubmitResult } from './formSettings';

/** The first mistake comes into view; from now on each is checked while it is put right. */
const TELL = { shouldFocus: true, shouldTouch: true };

export function useFormSubmit(
  form: UseFormReturn<PlainObject>,
  schema?: JsonSchema,
): { readonly agreementRegistry: AgreementRegistry; readonly submit: () => Promise<SubmitResult> } {
  const agreements = useRef(new Map<string, AgreementHandle>()).current;

  const agreementRegistry = useMemo<AgreementRegistry>(
    () => ({
      registerAgreement: (name, handle) => void agreements.set(name, handle),
      unregisterAgreement: (name) => void agreements.delete(name),
      // An input that is agreed to sets its value itself: one without a text to agree to stays for its own check.
      requestAgreements: async () => {
        for (const agreement of agreements.values()) {
          if (!(await agreement.requestAgreement())) return false;
        }
        return true;
      },
    }),
    [agreements],
  );

  const submit = useCallback(async (): Promise<SubmitResult> => {
    Keyboard.dismiss();
    const isOther = (name: string): boolean => !agreements.has(name) && name !== WARNINGS_KEY;
    const others = agreements.size > 0 ? Object.keys(form.getValues()).filter(isOther) : undefined;
    if (others?.length !== 0 && !(await form.trigger(others, TELL))) return { success: false };
    if (!(await agreementRegistry.requestAgreements())) return { success: false, cancelledAgreement: true };
    if (!(await form.trigger(undefined, TELL))) return { success: false };
    const data = toSentValue(form.getValues(), schema);
    return { success: true, data: isObject(data) ? data : {} };
  }, [form, schema, agreements, agreementRegistry]);

  return { agreementRegistry, submit };
}
