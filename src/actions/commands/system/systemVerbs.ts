import { OS } from '@/core/device/deviceFacts';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import type { VerbDescriptor } from '../../command/tables/verbTable';

const code = 'VALIDATION_ERROR';

const targetOf = (data: PlainObject): PlainObject | undefined =>
  getField(data, 'param', 'object') ?? getField(data, `platform.${OS}.param`, 'object');

export const verbs: readonly VerbDescriptor[] = [
  { action: 'settings', description: 'Open device system settings', fields: [] },
  { action: 'time', description: 'Get current system time', fields: [] },
  { action: 'timesync', description: 'Sync time with server and return accurate timestamp', fields: [] },
  {
    action: 'toclipboard',
    description: 'Copy text to clipboard',
    checks: [
      { field: 'text', message: 'Text is required for clipboard copy', code, holds: ({ text }) => text != null },
    ],
    fields: [{ name: 'text', type: 'text', label: 'Text', required: true }],
  },
  { action: 'fromclipboard', description: 'Read text from clipboard', fields: [] },
  {
    action: 'openapp',
    description: 'Open another app using URI',
    checks: [
      {
        field: 'param',
        message: 'param object is required (either at root level or in platform[OS].param)',
        code,
        holds: (data) => targetOf(data),
      },
      {
        field: 'param',
        message: 'param requires either uri string or mode array with app/browser URIs',
        code,
        holds: (data) => getText(targetOf(data), 'uri') || getField(targetOf(data), 'mode', 'list')?.length,
      },
    ],
    fields: [
      { name: 'param', type: 'text', label: 'URI Parameter (JSON)', required: true, placeholder: '{"uri": "maps://"}' },
      {
        name: 'platform',
        type: 'text',
        label: 'Platform Configuration (JSON)',
        placeholder: '{"ios": {"param": {"uri": "maps://"}}, "android": {"param": {"uri": "geo:0,0"}}}',
      },
    ],
  },
];
