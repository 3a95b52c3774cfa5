import type { VerbDescriptor } from '@/actions/command/tables/verbTable';

const PICTURE = [
  { name: 'quality', type: 'number', label: 'Image Quality (0-1)' },
  { name: 'maxWidth', type: 'number', label: 'Max Width (px)' },
  { name: 'maxHeight', type: 'number', label: 'Max Height (px)' },
] as const;

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'scan',
    description: 'Scan QR/barcode with camera',
    fields: [
      { name: 'barcodeTypes', type: 'text', label: 'Barcode Types (comma-separated)' },
      { name: 'description', type: 'text', label: 'Scanner Description' },
      { name: 'product', type: 'boolean', label: 'Enable Product Search' },
      { name: 'decode', type: 'boolean', label: 'Decode OrvikCode' },
    ],
  },
  {
    action: 'barcode',
    description: 'Generate barcode/QR code',
    fields: [
      { name: 'title', type: 'text', label: 'Barcode Title' },
      { name: 'description', type: 'text', label: 'Barcode Description' },
      { name: 'payload', type: 'text', label: 'Barcode Content', required: true },
      { name: 'barcodeType', type: 'select', label: 'Barcode Type', options: ['QRCODE', 'CODE128', 'PDF417'] },
      { name: 'ttl', type: 'number', label: 'Time to Live (seconds)' },
      { name: 'encode', type: 'boolean', label: 'Encode with OrvikCode' },
    ],
  },
  {
    action: 'addcalendar',
    description: 'Add event to calendar',
    validation: { strings: ['title'], data: ['details'] },
    fields: [
      { name: 'title', type: 'text', label: 'Event Title', required: true },
      { name: 'details.startDate', type: 'text', label: 'Start Date (ISO)', required: true },
      { name: 'details.endDate', type: 'text', label: 'End Date (ISO)', required: true },
      { name: 'details.location', type: 'text', label: 'Location' },
      { name: 'details.notes', type: 'text', label: 'Notes' },
      { name: 'details.url', type: 'text', label: 'Event URL' },
      { name: 'details.allDay', type: 'boolean', label: 'All Day Event' },
      {
        name: 'details.recurrenceRule.frequency',
        type: 'select',
        label: 'Recurrence Frequency',
        options: ['daily', 'weekly', 'monthly', 'yearly'],
      },
      { name: 'details.recurrenceRule.endDate', type: 'text', label: 'Recurrence End Date (ISO)' },
      { name: 'details.recurrenceRule.occurrence', type: 'number', label: 'Number of Occurrences' },
      { name: 'details.recurrenceRule.interval', type: 'number', label: 'Recurrence Interval' },
      {
        name: 'details.alarms',
        type: 'text',
        label: 'Alarms (JSON Array)',
        placeholder: '[{"date":"2023-12-25T09:00:00.000Z"}]',
      },
      { name: 'details.timeZone', type: 'text', label: 'Time Zone' },
    ],
  },
  {
    action: 'getcalendar',
    description: 'Get calendar event by ID',
    validation: { strings: ['id'] },
    fields: [{ name: 'id', type: 'text', label: 'Event ID', required: true }],
  },
  {
    action: 'removecalendar',
    description: 'Remove calendar event',
    validation: { strings: ['id'] },
    fields: [{ name: 'id', type: 'text', label: 'Event ID', required: true }],
  },
  { action: 'takephoto', description: 'Capture photo from camera', fields: [...PICTURE] },
  { action: 'choosephoto', description: 'Select photo from gallery', fields: [...PICTURE] },
];
