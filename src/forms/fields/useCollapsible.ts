/** When a field folds: it may, inside an accordion, once there is nothing left to choose. */
import { useCallback, useEffect, useRef, useState } from 'react';
import { useAccordionGroup } from '@/forms/form/accordionContext';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { isSelectionInput } from '@/forms/values/inputFacts';
import type { FieldProps, FormMode } from './fieldProps';

/** Long enough to see what was chosen. */
const FOLD_AFTER_MS = 350;

interface Collapsing
  extends Pick<
    FieldProps,
    'name' | 'type' | 'value' | 'maxLength' | 'inputConfigs' | 'collapsible' | 'autoCollapse' | 'defaultExpanded'
  > {
  readonly mode: FormMode;
  readonly isComplete: boolean;
}

/** One choice for a single one, for others as many as may be made. */
function isChoiceMade({ type, value, maxLength, inputConfigs }: Collapsing): boolean {
  if (type === InputType.RADIO_LIST) return true;
  if (type !== InputType.CHECKBOX_LIST && type !== InputType.SWITCH_LIST) return false;
  const most = Math.min(maxLength ?? Number.POSITIVE_INFINITY, inputConfigs?.optionsConfig?.options?.length ?? 0);
  return Array.isArray(value) && value.length >= most;
}

export function useCollapsible(field: Collapsing) {
  const { name = '', type, mode, value, collapsible, autoCollapse = true, defaultExpanded = true, isComplete } = field;
  const group = useAccordionGroup();
  const [isOpen, setIsOpen] = useState(defaultExpanded);
  const folds = isSelectionInput(type) || type === InputType.SLIDER;
  const isCollapsible = mode === 'edit' && (collapsible ?? (group !== null && folds));
  const isMember = isCollapsible && group !== null && name !== '';
  const isExpanded = isCollapsible && (isMember ? group.openName === name : isOpen);

  const { report, leave, toggle, goOn } = group ?? {};
  useEffect(() => {
    if (isMember) report?.(name, isComplete);
  }, [isMember, report, name, isComplete]);
  useEffect(() => (isMember ? () => leave?.(name) : undefined), [isMember, leave, name]);

  const toggleExpanded = useCallback(() => {
    if (isMember) toggle?.(name);
    else setIsOpen((wasOpen) => !wasOpen);
  }, [isMember, toggle, name]);

  const isDone = isExpanded && autoCollapse && isComplete && isChoiceMade(field);
  /** What it was opened with: looking at a choice must not close it. */
  const settled = useRef(value);
  useEffect(() => {
    if (!isDone || settled.current === value) return;
    const timer = setTimeout(() => {
      settled.current = value;
      if (isMember) goOn?.(name);
      else setIsOpen(false);
    }, FOLD_AFTER_MS);
    return () => clearTimeout(timer);
  }, [value, isDone, isMember, goOn, name]);

  return { isCollapsible, isExpanded, toggleExpanded };
}
