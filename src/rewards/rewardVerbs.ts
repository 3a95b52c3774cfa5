import type { VerbDescriptor } from '@/actions/command/tables/verbTable';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'request',
    description: 'Request issuance of reward from card master',
    validation: { strings: ['masterId', 'cardId', 'id'] },
    fields: [
      { name: 'masterId', type: 'text', label: 'Card Master ID', required: true },
      { name: 'cardId', type: 'text', label: 'Card ID', required: true },
      { name: 'id', type: 'text', label: 'Reward Master ID', required: true },
      { name: 'quantity', type: 'number', label: 'Quantity', placeholder: '1' },
    ],
  },
];
