/**
 * The rows of a list among a form's values, each with a key that stays its own.
 *
 * Not by the form library's field arrays: they lose rows that are empty texts, take texts apart
 * into letters and write over a row's own `id`.
 */
import { useCallback, useMemo, useRef } from 'react';
import { type UseFormReturn, useWatch } from 'react-hook-form';
import { getValue, isObject, listOf, type PlainObject } from '@/core/util/objects';

interface FormRows {
  readonly keys: readonly string[];
  readonly append: (item: unknown) => void;
  readonly remove: (index: number) => void;
}

/**
 * Where a row has no value, the form library shows the default of that place, which belonged to
 * another row: null keeps the place empty.
 */
const coverDefaults = (items: readonly unknown[], defaults: readonly unknown[]): unknown[] =>
  items.map((item, index) => {
    const below = defaults[index];
    if (!isObject(item) || !isObject(below)) return item;
    const covered = Object.keys(below).map((name) => [name, item[name] ?? null]);
    return { ...item, ...Object.fromEntries(covered) };
  });

export function useFormRows(form: UseFormReturn<PlainObject>, name: string): FormRows {
  const length = useWatch({ control: form.control, name, compute: (items: unknown) => listOf(items).length });
  const keys = useRef<string[]>([]);
  const made = useRef(0);

  const newKey = useCallback(() => {
    made.current += 1;
    return String(made.current);
  }, []);
  // Rows also come and go with a reset, or a value set by the screen.
  const current = useMemo(() => {
    while (keys.current.length < length) keys.current.push(newKey());
    keys.current.length = length;
    return [...keys.current];
  }, [length, newKey]);

  const write = useCallback(
    (items: readonly unknown[]) => {
      const defaults = listOf(getValue(form.formState.defaultValues, name));
      form.setValue(name, coverDefaults(items, defaults), { shouldDirty: true });
      // Messages stand by the place of a row, which now is another's.
      if (form.getFieldState(name).invalid) void form.trigger(name);
    },
    [form, name],
  );
  const append = useCallback((item: unknown) => write([...listOf(form.getValues(name)), item]), [form, name, write]);
  const remove = useCallback(
    (index: number) => {
      keys.current.splice(index, 1);
      write(listOf(form.getValues(name)).filter((_, place) => place !== index));
    },
    [form, name, write],
  );
  return { keys: current, append, remove };
}
