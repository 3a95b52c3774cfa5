/**
 * The form around a field: its values, its schema and its agreements.
 *
 * Not the form library's own context: that one redraws everybody who reads it whenever somebody
 * asks for the state of the whole form.
 */
import { createContext, useContext } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import type { PlainObject } from '@/core/util/objects';
import type { JsonSchema } from '@/forms/definition/jsonSchema';

/** True when the person agrees, or when there is nothing left to ask. */
export interface AgreementHandle {
  requestAgreement(): Promise<boolean>;
}

export interface AgreementRegistry {
  readonly registerAgreement: (name: string, handle: AgreementHandle) => void;
  readonly unregisterAgreement: (name: string) => void;
  /** Asks one after the other, in the order of the form, up to the first refusal. */
  readonly requestAgreements: () => Promise<boolean>;
}

export interface FormScope {
  /** The same object for the form's life. */
  readonly form: UseFormReturn<PlainObject>;
  readonly schema?: JsonSchema;
  readonly agreementRegistry: AgreementRegistry;
  /** The names of the fields that the person has before them. */
  readonly drawnFields: Set<string>;
}

const FormScopeContext = createContext<FormScope | null>(null);
export const FormScopeProvider = FormScopeContext.Provider;

/** Null outside any form. */
export const useFormScope = (): FormScope | null => useContext(FormScopeContext);
