import type { VerbDescriptor } from '../command/tables/verbTable';

export const verbs: readonly VerbDescriptor[] = [
  { action: 'remote', description: 'Fetch Action by ID and execute', validation: { data: ['params'] }, fields: [] },
  { action: 'execute', description: 'Execute action directly with provided data', fields: [] },
];
