import type { VerbDescriptor } from '../../command/tables/verbTable';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'navto',
    description: 'Navigate to route',
    checks: [
      {
        field: 'route',
        message: 'Route is required for navigation',
        code: 'VALIDATION_ERROR',
        holds: ({ route }) => route,
      },
    ],
    fields: [
      { name: 'route', type: 'text', label: 'Route', required: true, placeholder: 'screen/path' },
      { name: 'params', type: 'text', label: 'Parameters (JSON)', placeholder: '{"id": "123"}' },
    ],
  },
  { action: 'colorscheme', description: 'Get device color scheme', fields: [] },
  { action: 'update', description: 'Trigger app update flow', fields: [] },
  { action: 'sync', description: 'Trigger full data synchronization', fields: [] },
  {
    action: 'upgrade',
    description: 'Trigger app upgrade primer via push notification',
    fields: [
      { name: 'latestVersion', type: 'text', label: 'Latest version', required: true, placeholder: '7.2.0' },
      { name: 'force', type: 'text', label: 'Bypass 7-day dismissal gate (true/false)' },
    ],
  },
];
