/** Two of them are for everybody; the others belong to the app's own engagements. */
import type { VerbDescriptor } from '../../command/tables/verbTable';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'dialog',
    description: 'Show customizable dialog',
    fields: [
      { name: 'title', type: 'text', label: 'Title', required: true },
      { name: 'message', type: 'text', label: 'Message', required: true },
    ],
  },
  {
    action: 'auth',
    description: 'Biometric authentication',
    fields: [
      { name: 'title', type: 'text', label: 'Title' },
      { name: 'message', type: 'text', label: 'Message' },
    ],
  },
];
