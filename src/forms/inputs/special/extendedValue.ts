/** How an extended input reads its value, and what a typed text or the result of its source makes of it. */
import { getValue, isObject } from '@/core/util/objects';
import type { FormatResult } from '@/forms/inputs/kit/formatResult';
import type { ExtendedConfig } from '@/forms/inputs/kit/inputConfigs';
import { plainText } from '@/forms/values/formatValue';
import { valueAtPath } from '@/forms/values/inputFacts';
import { withValueAt } from './paths';

export function displayOf(value: unknown, { inputMapping = {} }: ExtendedConfig): FormatResult {
  const { formatter, path } = inputMapping;
  const plain = (text: unknown) => ({ formattedValue: plainText(text), originalValue: value });
  if (value === null || value === undefined) return plain('');
  if (!formatter) return plain(valueAtPath(value, path));
  try {
    const result = formatter(value);
    return typeof result === 'object' && result ? result : plain(result);
  } catch {
    return plain(value);
  }
}

export function valueOfText(text: string, value: unknown, { inputMapping = {} }: ExtendedConfig): unknown {
  const { handler, path } = inputMapping;
  if (handler) return handler(text, value);
  return path?.trim() ? withValueAt(value, path, text) : text;
}

/** Throws what the form's own `transformer` throws. */
export function valueOfResult(result: unknown, value: unknown, { source, valueMapping }: ExtendedConfig): unknown {
  const { mappings, path, transformer } = valueMapping ?? {};
  if (mappings) {
    return Object.entries(mappings).reduce<unknown>(
      (mapped, [to, from]) => withValueAt(mapped, to, valueAtPath(result, from)),
      isObject(value) ? value : {},
    );
  }
  if (path) return valueAtPath(result, path);
  if (transformer) return transformer(result);
  // Whoever wants nothing else of a scanned code wants what it says.
  return source?.type === 'scanner' ? getValue(result, 'value') : result;
}
