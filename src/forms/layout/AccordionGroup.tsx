/** Leads through folding fields one by one: the first that is still to be filled is open. */
import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { AccordionProvider } from '@/forms/form/accordionContext';

interface AccordionGroupProps {
  readonly onExpandedChange?: (name: string) => void;
  readonly children: ReactNode;
}

export function AccordionGroup({ onExpandedChange, children }: AccordionGroupProps) {
  /** In the order in which they stand. */
  const fields = useRef(new Map<string, boolean>()).current;
  const [openName, setOpenName] = useState<string | null>(null);

  const open = useCallback(
    (name: string | null) => {
      setOpenName(name);
      if (name) onExpandedChange?.(name);
    },
    [onExpandedChange],
  );
  const nextAfter = useCallback(
    (name?: string): string | null => {
      const names = [...fields.keys()];
      const start = name === undefined ? 0 : names.indexOf(name) + 1;
      return [...names.slice(start), ...names.slice(0, start)].find((other) => !fields.get(other)) ?? null;
    },
    [fields],
  );
  // The fields have reported by now: effects of what is inside run first.
  useEffect(() => setOpenName(nextAfter()), [nextAfter]);

  const group = useMemo(
    () => ({
      openName,
      report: (name: string, isComplete: boolean) => void fields.set(name, isComplete),
      leave: (name: string) => void fields.delete(name),
      toggle: (name: string) => open(openName === name ? null : name),
      goOn: (name: string) => open(nextAfter(name)),
    }),
    [openName, fields, open, nextAfter],
  );
  return <AccordionProvider value={group}>{children}</AccordionProvider>;
}
