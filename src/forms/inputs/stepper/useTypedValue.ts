/** A number while somebody types it: what stands in the entry, and what it counts as. */
import { useRef, useState } from 'react';
import { roundToDecimal, toNumber } from '@/core/util/numbers';
import { readTill } from '../special/amountEntry';

/** Digits in all, those after the point included. */
const MOST_DIGITS = 7;

interface Typed {
  readonly value: number | null;
  readonly text: string;
}

interface TypedValueOptions {
  readonly value: number | null;
  readonly precision: number;
  /** An amount is typed from its last digit on: 1, 2, 5 makes 1.25. */
  readonly isMoney: boolean;
  readonly onValueChange?: (value: number | null) => void;
}

export function useTypedValue({ value, precision, isMoney, onValueChange }: TypedValueOptions) {
  /** Null while nobody types. */
  const [typed, setTyped] = useState<Typed | null>(null);
  // A held button steps several times before anything is drawn again.
  const latest = useRef<Typed | null>(null);
  const keep = (next: Typed | null): void => {
    latest.current = next;
    setTyped(next);
  };

  // The product of 1.15 and 100 lies below 115.
  const write = (number: number | null): string =>
    number === null ? '' : String(isMoney ? Math.round(number * 10 ** precision) : number);
  const report = (next: number | null, text = write(next)): void => {
    keep({ value: next, text });
    onValueChange?.(next);
  };
  const take = (number: number, text?: string): void => {
    const held = Math.min(Math.max(number, 0), 10 ** (MOST_DIGITS - precision) - 1);
    const next = roundToDecimal(held, precision);
    report(next, next === number ? text : undefined);
  };

  const typeAmount = (text: string): void => {
    const till = readTill(text, precision, latest.current?.text);
    if (till.digits) take(Number(till.digits) / 10 ** precision, till.text);
    else report(null);
  };
  const typeNumber = (text: string): void => {
    const written = text.trim().replace(',', '.');
    if (written === '' || written === '.') {
      report(null, text);
      return;
    }
    const number = toNumber(written);
    if (number !== undefined) take(number, text);
  };

  return {
    typed,
    start: () => {
      const now = value === null ? null : roundToDecimal(value, precision);
      keep({ value: now, text: write(now) });
    },
    end: () => keep(null),
    type: isMoney ? typeAmount : typeNumber,
    /** True when it was the typed value that changed. */
    step: (distance: number): boolean => {
      const { current } = latest;
      if (current) report(roundToDecimal(Math.max((current.value ?? 0) + distance, 0), precision));
      return current !== null;
    },
  };
}
