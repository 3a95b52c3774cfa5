/** Follows the values of the form and tells each field what the rules make of it. */
import { createContext, type ReactNode, useContext, useMemo, useRef } from 'react';
import { useWatch } from 'react-hook-form';
import { useFormScope } from '@/forms/form/formScope';
import { evaluateFormRules, isSameState, type RulesState } from './evaluateRules';
import type { UISchema } from './rule';

interface RulesContextValue {
  readonly uiSchema: UISchema;
  readonly rulesState: RulesState;
}

const RulesContext = createContext<RulesContextValue | null>(null);

/** Null outside a form with rules. */
export const useUIRules = (): RulesContextValue | null => useContext(RulesContext);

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
  const rulesState = told.current;
  const rules = useMemo(() => ({ uiSchema, rulesState }), [uiSchema, rulesState]);
  return <RulesContext.Provider value={rules}>{children}</RulesContext.Provider>;
}

/** For whoever lays out fields. */
export function useIsFieldVisible(): (name: string) => boolean {
  const visibility = useUIRules()?.rulesState.visibility;
  return (name) => visibility?.[name] ?? true;
}

interface FieldRulesView {
  readonly visible: boolean;
  readonly enabled: boolean;
  /** Shown, and can be edited. */
  readonly isFieldReady: boolean;
  readonly shouldRender: boolean;
  readonly isInteractive: boolean;
  readonly isHidden: boolean;
}

export function useFieldUIRules(name = ''): FieldRulesView {
  const { visibility, enablement } = useUIRules()?.rulesState ?? {};
  const visible = visibility?.[name] ?? true;
  const enabled = enablement?.[name] ?? true;
  return {
    visible,
    enabled,
    isFieldReady: visible && enabled,
    shouldRender: visible,
    isInteractive: enabled,
    isHidden: !visible,
  };
}
