import type { PermissionFeature } from '@/core/permissions/vocabulary';
import type { VerbDescriptor } from '../../command/tables/verbTable';

const FEATURES = {
  camera: true,
  photos: true,
  contacts: true,
  calendar: true,
  location: true,
  biometrics: true,
  notifications: true,
  backgroundfetch: true,
  cellulardata: true,
  bluetooth: true,
  nfc: true,
} satisfies Readonly<Record<PermissionFeature, true>>;
const RULES = { data: ['feature'], enums: [{ field: 'feature', values: Object.keys(FEATURES) }] };
const FEATURE = {
  name: 'feature',
  type: 'select',
  label: 'Permission Type',
  required: true,
  options: [
    'location',
    'camera',
    'notifications',
    'biometrics',
    'contacts',
    'photos',
    'calendar',
    'bluetooth',
    'backgroundfetch',
    'speech',
  ],
} as const;
const RATIONALE = { name: 'showRationale', type: 'boolean', label: 'Show Rationale' } as const;

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'request',
    description: 'Request permission with rationale',
    validation: RULES,
    fields: [FEATURE, RATIONALE],
  },
  { action: 'check', description: 'Check current permission status', validation: RULES, fields: [FEATURE] },
  { action: 'ask', description: 'Check and request with UI flow', validation: RULES, fields: [FEATURE, RATIONALE] },
];
