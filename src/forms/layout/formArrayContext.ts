import { createContext, useContext } from 'react';

/** For an input that takes its own row out of a list. */
interface FormArrayContextValue {
  readonly arrayName: string;
  readonly remove: (index: number) => void;
}

const FormArrayContext = createContext<FormArrayContextValue | null>(null);
export const FormArrayProvider = FormArrayContext.Provider;

/** Null outside any list. */
export const useFormArrayContext = (): FormArrayContextValue | null => useContext(FormArrayContext);
