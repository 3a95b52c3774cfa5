import type { VerbDescriptor } from '../../command/tables/verbTable';

const code = 'VALIDATION_ERROR';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'validate',
    description: 'Validate form data against JSON Schema',
    checks: [
      { field: 'form', message: 'Form definition is required', code, holds: ({ form }) => form },
      { field: 'data', message: 'Form data is required', code, holds: ({ data }) => data },
    ],
    fields: [
      { name: 'form', type: 'object', label: 'Form Definition', required: true },
      { name: 'data', type: 'object', label: 'Form Data', required: true },
      { name: 'language', type: 'text', label: 'Language' },
    ],
  },
  {
    action: 'hourssettings',
    description: 'Show hours settings picker',
    fields: [{ name: 'hours', type: 'object', label: 'Hours Config' }],
  },
  {
    action: 'openinghours',
    description: 'Show opening hours picker',
    checks: [{ field: 'value', message: 'Opening hours value is required', code, holds: ({ value }) => value }],
    fields: [
      { name: 'value', type: 'object', label: 'Opening Hours', required: true },
      { name: 'options', type: 'object', label: 'Picker Options' },
    ],
  },
  {
    action: 'showpicker',
    description: 'Show picker modal (date, time, datetime, duration, data, slot)',
    checks: [{ field: 'type', message: 'Picker type is required', code, holds: ({ type }) => type }],
    fields: [
      { name: 'type', type: 'text', label: 'Picker Type (date|time|datetime|duration|data|slot)', required: true },
      { name: 'value', type: 'object', label: 'Initial Value' },
      { name: 'options', type: 'object', label: 'Picker-specific options (schedule, data array, availability, etc)' },
      { name: 'mode', type: 'text', label: 'Picker Mode (wheel|calendar for date/time)' },
      { name: 'theme', type: 'text', label: 'Theme Override (light|dark|system)' },
    ],
  },
];
