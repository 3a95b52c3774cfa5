import type { VerbDescriptor } from '@/actions/command/tables/verbTable';

const code = 'VALIDATION_ERROR';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'request',
    description: 'Request message from merchant CRM',
    checks: [
      {
        field: 'masterId',
        message: 'Card Master ID is required',
        code,
        holds: ({ masterId }) => typeof masterId === 'string' && masterId,
      },
      {
        field: 'cardId',
        message: 'Card ID is required',
        code,
        holds: ({ cardId }) => typeof cardId === 'string' && cardId,
      },
      {
        field: 'templateId',
        message: 'Message Template ID is required',
        code,
        holds: ({ templateId }) => typeof templateId === 'string' && templateId,
      },
    ],
    fields: [
      { name: 'masterId', type: 'text', label: 'Card Master ID', required: true },
      { name: 'cardId', type: 'text', label: 'Card ID', required: true },
      { name: 'templateId', type: 'text', label: 'Message Template ID', required: true },
    ],
  },
];
