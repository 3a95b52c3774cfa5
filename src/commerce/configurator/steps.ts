/** How far people have come with choices that are shown one by one. */
import type { ConfigField } from './rules/fields';

function stepHasValue(value: unknown, minLength: number): boolean {
  if (Array.isArray(value)) return value.length > 0 && value.length >= minLength;
  return value !== undefined && value !== null && value !== '';
}

export const isStepFilled = ({ minLength, required }: ConfigField, value: unknown): boolean =>
  stepHasValue(value, minLength ?? (required ? 1 : 0));
