import { useEffect, useState } from 'react';

/** The value, once it has stayed the same for so many milliseconds. Until then the first one, or what is given for it. */
export function useDebounced<T>(value: T, wait: number, before = value): T {
  const [settled, setSettled] = useState(before);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(() => value), wait);
    return () => clearTimeout(timer);
  }, [value, wait]);
  return settled;
}
