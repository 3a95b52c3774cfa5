import type { VerbDescriptor, VerbTable } from '@/actions/command/tables/verbTable';

const CODE = { name: 'qrcode', type: 'text', label: 'QR Code Data', required: true } as const;
const CHECKED = [
  { name: 'validateTiming', type: 'boolean', label: 'Validate Timing' },
  { name: 'validateVersion', type: 'boolean', label: 'Validate Version' },
] as const;

export const verbs: readonly VerbDescriptor[] = [
  { action: 'decode', description: 'Decode QR code data', fields: [CODE, ...CHECKED] },
  {
    action: 'handle',
    description: 'Handle QR code action',
    fields: [
      CODE,
      ...CHECKED,
      { name: 'cardContext', type: 'text', label: 'Card Context (JSON)' },
      { name: 'spotContext', type: 'text', label: 'Spot Context (JSON)' },
    ],
  },
  { action: 'validate', description: 'Validate QR code format', fields: [CODE] },
];

export const unsupported: VerbTable['unsupported'] = { message: 'Unsupported action', code: 'UNSUPPORTED_ACTION' };
