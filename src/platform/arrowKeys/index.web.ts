import { type RefObject, useEffect, useRef } from 'react';
import type { View } from 'react-native';
import { focusStops } from '../focusTrap/stops';
import { inBrowser } from '../host';
import type { UseChoiceKeys, UseRowKeys } from './types';

const BACK: readonly string[] = ['ArrowUp', 'ArrowLeft'];
const ON: readonly string[] = ['ArrowDown', 'ArrowRight'];

const stepOf = (key: string): number => Number(ON.includes(key)) - Number(BACK.includes(key));

const isTyped = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey;

/** Where the Tab key leads from a list that is passed as a whole: round, at the dialog's end. */
function stopBeyond(list: HTMLElement, dialog: HTMLElement, isBackward: boolean): HTMLElement | undefined {
  const others = focusStops(dialog).filter((stop) => !list.contains(stop));
  const isBehind = (stop: HTMLElement) => (list.compareDocumentPosition(stop) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
  return isBackward
    ? (others.filter((stop) => !isBehind(stop)).at(-1) ?? others.at(-1))
    : (others.find(isBehind) ?? others[0]);
}

function steerChoices(list: HTMLElement): () => void {
  const dialog = list.closest<HTMLElement>('[role="dialog"]') ?? document.body;
  const findField = () => dialog.querySelector('input');

  const findTarget = (event: KeyboardEvent): HTMLElement | null | undefined => {
    const current = document.activeElement;
    const isInField = current === findField();
    if (!(current instanceof HTMLElement) || !(isInField || list.contains(current))) return null;
    const rows = focusStops(list);
    const at = rows.indexOf(current);
    if (event.key === 'ArrowDown') return isInField ? rows[0] : rows[at + 1];
    if (event.key === 'ArrowUp') return isInField ? null : (rows[at - 1] ?? findField());
    if (isInField) return null;
    return event.key === 'Tab' ? stopBeyond(list, dialog, event.shiftKey) : null;
  };
  const hear = (event: KeyboardEvent) => {
    // The letter itself arrives in the field, which has the focus by then.
    if (isTyped(event) && list.contains(document.activeElement)) findField()?.focus();
    const target = findTarget(event);
    if (!target) return;
    event.preventDefault();
    // The dialog's focus trap hears the same key and would move the focus a second time.
    event.stopPropagation();
    target.focus();
  };
  dialog.addEventListener('keydown', hear);
  // Under a finger the field would bring up a keyboard over the list.
  const frame = requestAnimationFrame(() => {
    if (matchMedia('(pointer: fine)').matches) findField()?.focus({ preventScroll: true });
  });
  return () => {
    cancelAnimationFrame(frame);
    dialog.removeEventListener('keydown', hear);
  };
}

function steerRow(row: HTMLElement): () => void {
  const hear = (event: KeyboardEvent) => {
    const step = stepOf(event.key);
    const stops = focusStops(row);
    const at = document.activeElement instanceof HTMLElement ? stops.indexOf(document.activeElement) : -1;
    if (step === 0 || at < 0) return;
    event.preventDefault();
    stops.at((at + step) % stops.length)?.focus();
  };
  row.addEventListener('keydown', hear);
  return () => row.removeEventListener('keydown', hear);
}

function useKeys(steer: (area: HTMLElement) => () => void): RefObject<View | null> {
  const ref = useRef(null);
  useEffect(() => {
    const area: unknown = ref.current;
    return inBrowser && area instanceof HTMLElement ? steer(area) : undefined;
  }, [steer]);
  return ref;
}

export const useChoiceKeys: UseChoiceKeys = () => useKeys(steerChoices);
export const useRowKeys: UseRowKeys = () => useKeys(steerRow);
