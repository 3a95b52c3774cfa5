/** A style that a brand has sent. Lists and records in it stay out: one that is wrong ends the app on a phone. */
import type { TextStyle } from 'react-native';
import { isObject } from '@/core/util/objects';

const isPlain = (value: unknown): boolean => typeof value === 'string' || typeof value === 'number';

export const readStyle = (given: unknown): TextStyle | undefined =>
  isObject(given) ? Object.fromEntries(Object.entries(given).filter(([, value]) => isPlain(value))) : undefined;
