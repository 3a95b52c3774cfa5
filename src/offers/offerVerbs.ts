import type { VerbDescriptor } from '@/actions/command/tables/verbTable';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'request',
    description: 'Request offers from CRM',
    fields: [
      { name: 'masterId', type: 'text', label: 'Card Master ID' },
      { name: 'id', type: 'text', label: 'Offer Master ID' },
      { name: 'cardId', type: 'text', label: 'Card ID' },
      { name: 'quantity', type: 'number', label: 'Quantity', placeholder: '1' },
    ],
  },
  {
    action: 'redeem',
    description: 'Redeem offer with multi-offer and navigation support',
    fields: [
      { name: 'offerId', type: 'text', label: 'Offer ID' },
      { name: 'masterIds', type: 'text', label: 'Master IDs (JSON array)' },
      { name: 'cardId', type: 'text', label: 'Card ID' },
      { name: 'items', type: 'text', label: 'Items (JSON array)', placeholder: '[{"id": "...", "quantity": 1}]' },
      { name: 'orderId', type: 'text', label: 'Order ID (for filtering)' },
      { name: 'through', type: 'text', label: 'Context (JSON)', placeholder: '{"source": "qr", "location": "..."}' },
      { name: 'machineId', type: 'text', label: 'Machine ID (location context)' },
      { name: 'actions', type: 'text', label: 'Actions Template' },
      { name: 'options', type: 'text', label: 'Options (JSON)', placeholder: '{"noNav": false, "quantity": 1}' },
    ],
  },
];
