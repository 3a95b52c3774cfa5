import { isError } from '@/core/util/objects';

/** What can be told of a thrown value that is no error object and has no stack to go by. */
export interface ThrownValue {
  readonly rawType: string;
  readonly constructorName: string | null;
  readonly preview: string;
  readonly keys?: readonly string[];
}

const MAX_PREVIEW_LENGTH = 500;
const MAX_KEYS = 30;

function previewOf(value: unknown): string {
  try {
    return (typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value)).slice(
      0,
      MAX_PREVIEW_LENGTH,
    );
  } catch {
    return '[unserializable]';
  }
}

export function describeThrownValue(value: unknown): ThrownValue {
  const constructorName: unknown = value === null || value === undefined ? null : value.constructor?.name;
  return {
    rawType: typeof value,
    constructorName: typeof constructorName === 'string' ? constructorName : null,
    preview: previewOf(value),
    ...(typeof value === 'object' && value !== null && { keys: Object.keys(value).slice(0, MAX_KEYS) }),
  };
}

/** An error object for anything that was thrown; an error stays what it is. */
export function errorOf(value: unknown): Error {
  if (isError(value)) return value;
  return new Error(typeof value === 'string' ? value : previewOf(value));
}
