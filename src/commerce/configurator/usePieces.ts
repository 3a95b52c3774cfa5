/** Several pieces of a product, each with choices of its own, on pages side by side. */
import { useEffect, useRef, useState } from 'react';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import type { FormHandle } from '@/forms/form/BaseForm';
import type { PagerHandle } from '@/shared/ui/pager/Pager';

interface Piece {
  readonly id: string;
  /** What it began with, and still is as long as nobody has seen its page. */
  readonly beginning: PlainObject;
}

/** The pager has to know a page before it can turn to it. */
const BEFORE_TURN_MS = 50;
/** Until the pager has turned away from a page that goes. */
const BEFORE_GONE_MS = 350;

interface Counts {
  readonly min: number;
  readonly max: number;
  readonly default: number;
}

export function usePieces(counts: Counts, initialValues: PlainObject) {
  const [pieces, setPieces] = useState<readonly Piece[]>(() =>
    Array.from({ length: Math.max(1, counts.default) }, () => ({ id: generateId(), beginning: initialValues })),
  );
  const [activeIndex, setActiveIndex] = useState(0);
  const [leaving, setLeaving] = useState<readonly string[]>([]);
  const [validity, setValidity] = useState<Readonly<Record<string, boolean>>>({});
  /** Of the first values: a page that is drawn tells it for all that aren't. */
  const [isBeginningValid, setBeginningValid] = useState(false);
  const pager = useRef<PagerHandle>(null);
  const forms = useRef(new Map<string, FormHandle | null>()).current;
  /** Also of pages that are no longer drawn. */
  const values = useRef(new Map<string, PlainObject>()).current;
  const changed = useRef(new Set<string>()).current;
  const timers = useRef(new Set<ReturnType<typeof setTimeout>>()).current;
  useEffect(
    () => () => {
      for (const timer of timers) clearTimeout(timer);
    },
    [timers],
  );
  const later = (work: () => void, wait: number) => void timers.add(setTimeout(work, wait));

  const valuesOf = ({ id, beginning }: Piece): PlainObject => values.get(id) ?? beginning;
  const isValid = ({ id }: Piece): boolean => validity[id] ?? isBeginningValid;
  const staying = pieces.filter(({ id }) => !leaving.includes(id));

  const turnTo = (index: number): void => {
    setActiveIndex(index);
    pager.current?.scrollTo(index);
  };
  return {
    pieces,
    pager,
    forms,
    activeIndex,
    setActiveIndex,
    turnTo,
    /** Without those that are on their way out. */
    staying,
    isComplete: staying.every(isValid),
    valuesOf,
    note({ id }: Piece, next: PlainObject): void {
      const before = values.get(id);
      if (before && JSON.stringify(before) !== JSON.stringify(next)) changed.add(id);
      values.set(id, next);
    },
    noteValidity({ id, beginning }: Piece, next: boolean): void {
      setValidity((known) => (known[id] === next ? known : { ...known, [id]: next }));
      if (beginning === initialValues && !changed.has(id)) setBeginningValid(next);
    },

    /** Like the one on screen, as it is now. */
    add(): void {
      const source = pieces[activeIndex];
      if (staying.length >= counts.max || !source) return;
      const piece = { id: generateId(), beginning: { ...valuesOf(source) } };
      setValidity((known) => ({ ...known, [piece.id]: isValid(source) }));
      setPieces([...pieces, piece]);
      setActiveIndex(pieces.length);
      later(() => pager.current?.scrollTo(pieces.length), BEFORE_TURN_MS);
    },

    /** False when the last one is left, which is for the caller to take away. */
    remove(): boolean {
      const gone = pieces[activeIndex];
      if (staying.length <= 1 || !gone || leaving.includes(gone.id)) return staying.length > 1;
      const drop = () => {
        setPieces((known) => known.filter(({ id }) => id !== gone.id));
        setLeaving((known) => known.filter((id) => id !== gone.id));
      };
      if (activeIndex === 0) {
        drop();
        return true;
      }
      setLeaving([...leaving, gone.id]);
      turnTo(activeIndex - 1);
      later(drop, BEFORE_GONE_MS);
      return true;
    },

    /** Null, and turned to the first one that isn't complete, when there is any. */
    async collect(): Promise<readonly PlainObject[] | null> {
      for (const { id } of staying) {
        const form = forms.get(id);
        if (form && !(await form.trigger(undefined, { shouldFocus: true }))) {
          turnTo(pieces.findIndex((piece) => piece.id === id));
          return null;
        }
      }
      return staying.map((piece) => forms.get(piece.id)?.getValues() ?? valuesOf(piece));
    },
  };
}
