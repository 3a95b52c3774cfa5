/** Follows the values of the form and tells each field what the rules make of it. */
import { createContext, type ReactNode, useContext, useMemo, useRef } from 'react';
import { useWatch } from 'react-hook-form';
import { useFormScope } from '@/forms/form/formScope';
import { evaluateFormRules, isSameState, type RulesState } from './evaluateRules';
import type { UISchema } from './rule';

const RulesContext = createContext<RulesState | null>(null);

interface UIRulesProviderProps {
  readonly uiSchema: UISchema;
  readonly children: ReactNode;
}

export function UIRulesProvider({ uiSchema, children }: UIRulesProviderProps) {
  const scope = useFormScope();
  if (!scope) throw new Error('UIRulesProvider must be used within a Form component');
  const values = useWatch({ control: scope.form.control });
  const state = useMemo(() => evaluateFormRules(uiSchema, values), [uiSchema, values]);
  // Most keys change no rule's answer, and a new object would draw every field anew.
  const told = useRef(state);
  if (!isSameState(told.current, state)) told.current = state;
  return <RulesContext.Provider value={told.current}>{children}</RulesContext.Provider>;
}

/** For whoever lays out fields. */
export function useIsFieldVisible(): (name: string) => boolean {
  const state = useContext(RulesContext);
  return (name) => state?.visibility[name] ?? true;
}

interface FieldRulesView {
  readonly visible: boolean;
  readonly enabled: boolean;
}

const FREE: FieldRulesView = { visible: true, enabled: true };

export function useFieldUIRules(name?: string): FieldRulesView {
  const state = useContext(RulesContext);
  if (!state || !name) return FREE;
  return { visible: state.visibility[name] ?? true, enabled: state.enablement[name] ?? true };
}
