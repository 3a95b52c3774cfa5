import type { VerbDescriptor } from '../../command/tables/verbTable';

export const verbs: readonly VerbDescriptor[] = [
  { action: 'info', description: 'Get network information', fields: [] },
];
