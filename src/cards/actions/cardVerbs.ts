import type { VerbDescriptor } from '@/actions/command/tables/verbTable';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'request',
    description: 'Request new loyalty card',
    validation: { strings: ['masterId'] },
    fields: [{ name: 'masterId', type: 'text', label: 'Card Master ID', required: true }],
  },
  {
    action: 'add',
    description: 'Add card to wallet',
    validation: { oneOf: [['masterId', 'cardMasterIds']] },
    fields: [
      { name: 'masterId', type: 'text', label: 'Card Master ID' },
      { name: 'cardMasterIds', type: 'text', label: 'Card Master IDs (JSON array)' },
      { name: 'options', type: 'text', label: 'Options (JSON)', placeholder: '{"principalCardId": "..."}' },
      { name: 'through', type: 'text', label: 'Through Context (JSON)' },
    ],
  },
  {
    action: 'qualified',
    description: 'Check card qualification',
    validation: { strings: ['masterId'] },
    fields: [{ name: 'masterId', type: 'text', label: 'Card Master ID', required: true }],
  },
  {
    action: 'clockin',
    description: 'Clock in at location',
    fields: [
      { name: 'cardId', type: 'text', label: 'Card ID' },
      { name: 'placeId', type: 'text', label: 'Place ID' },
      { name: 'spot', type: 'text', label: 'Spot Data (JSON)' },
    ],
  },
  {
    action: 'clockout',
    description: 'Clock out from location',
    fields: [
      { name: 'cardId', type: 'text', label: 'Card ID' },
      { name: 'options', type: 'text', label: 'Options (JSON)' },
    ],
  },
  {
    action: 'updateformdata',
    description: 'Update card form data',
    validation: { data: ['formData'] },
    fields: [
      { name: 'id', type: 'text', label: 'Card ID' },
      { name: 'formData', type: 'text', label: 'Form Data (JSON)', required: true },
    ],
  },
  {
    action: 'discover',
    description: 'Discover card and master for payment flows',
    fields: [
      { name: 'cardMasterIds', type: 'text', label: 'Card Master IDs (JSON array)' },
      { name: 'cardRequired', type: 'boolean', label: 'Card Required' },
      { name: 'preferredCardId', type: 'text', label: 'Preferred Card ID' },
    ],
  },
];
