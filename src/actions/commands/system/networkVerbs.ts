import type { VerbDescriptor } from '../../command/verbs';

export const verbs: readonly VerbDescriptor[] = [
  { action: 'info', description: 'Get network information', fields: [] },
];
