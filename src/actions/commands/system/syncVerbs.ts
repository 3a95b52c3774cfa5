import type { VerbDescriptor } from '../../command/tables/verbTable';

export const verbs: readonly VerbDescriptor[] = [
  { action: 'all', description: 'Perform full data synchronization', fields: [] },
  {
    action: 'model',
    description: 'Sync a single registered model immediately (e.g. WidgetData)',
    fields: [{ name: 'name', type: 'text', label: 'Model name', required: true }],
  },
  { action: 'cache', description: 'Deprecated alias for sync.model { name: "WidgetData" }', fields: [] },
];
