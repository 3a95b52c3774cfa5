import type { VerbDescriptor } from '@/actions/command/tables/verbTable';
import { isFilled, type PlainObject } from '@/core/util/objects';

const code = 'VALIDATION_ERROR';
const OPTIONS = { name: 'options', type: 'object', label: 'Password options' } as const;
const NAMES_PASSWORD = {
  field: 'password',
  message: 'Password is required',
  code,
  holds: ({ password }: PlainObject) => isFilled(password),
};

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'read',
    description: 'Read data from NFC tag',
    fields: [{ name: 'options', type: 'object', label: 'Read options' }],
  },
  {
    action: 'write',
    description: 'Write data to NFC tag',
    checks: [{ field: 'value', message: 'Value is required for write', code, holds: ({ value }) => isFilled(value) }],
    fields: [
      { name: 'value', type: 'text', label: 'Content to write', required: true },
      { name: 'options', type: 'object', label: 'Write options' },
    ],
  },
  {
    action: 'setpassword',
    description: 'Set password on NFC tag',
    checks: [NAMES_PASSWORD],
    fields: [{ name: 'password', type: 'text', label: 'Password to set', required: true }, OPTIONS],
  },
  {
    action: 'removepassword',
    description: 'Remove password from NFC tag',
    checks: [NAMES_PASSWORD],
    fields: [{ name: 'password', type: 'text', label: 'Current password', required: true }, OPTIONS],
  },
];
