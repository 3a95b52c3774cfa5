import type { VerbDescriptor } from '../../command/tables/verbTable';

const KEYS = [
  { name: 'cardId', type: 'text', label: 'Card ID' },
  { name: 'masterId', type: 'text', label: 'Card Master ID' },
  { name: 'credentials', type: 'text', label: 'Credentials Provider' },
] as const;
const SOCKET = { name: 'id', type: 'text', label: 'Socket ID', required: true } as const;

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'do',
    description: 'Fetch Action by ID and execute recursively',
    validation: { strings: ['id'] },
    fields: [{ name: 'id', type: 'text', label: 'Action ID', required: true }],
  },
  {
    action: 'api',
    description: 'Make remote API call with spot/credentials injection',
    validation: { strings: ['method'] },
    fields: [
      { name: 'method', type: 'text', label: 'HTTP Method', required: true },
      { name: 'hostKey', type: 'text', label: 'Host Key (orvik | crm | staff) - takes precedence if both provided' },
      { name: 'endpoint', type: 'text', label: 'Endpoint Path (/cards, /orders, etc.)' },
      { name: 'url', type: 'text', label: 'Direct URL (external/custom APIs)' },
      { name: 'headers', type: 'text', label: 'Headers (JSON)' },
      { name: 'body', type: 'textarea', label: 'Request Body (JSON)' },
      ...KEYS,
      { name: 'showLoading', type: 'boolean', label: 'Show Loading' },
    ],
  },
  {
    action: 'connect',
    description: 'Establish WebSocket connection',
    fields: [
      { name: 'hostKey', type: 'text', label: 'Host Key (sales | membership) — scoped to websocket hosts' },
      { name: 'endpoint', type: 'text', label: 'Endpoint Path (optional, appended to the websocket host)' },
      { name: 'url', type: 'text', label: 'WebSocket URL (direct — used if no hostKey)' },
      { name: 'protocols', type: 'text', label: 'Protocols (comma-separated)' },
      ...KEYS,
      { name: 'options', type: 'text', label: 'Options (JSON)' },
    ],
  },
  {
    action: 'send',
    description: 'Send message through WebSocket',
    validation: { data: ['id', 'message'] },
    fields: [SOCKET, { name: 'message', type: 'text', label: 'Message', required: true }],
  },
  { action: 'close', description: 'Close WebSocket connection', validation: { strings: ['id'] }, fields: [SOCKET] },
  {
    action: 'clean',
    description: 'Clean up WebSocket connections for specific source',
    validation: { strings: ['source'] },
    fields: [{ name: 'source', type: 'text', label: 'Source ID', required: true }],
  },
];
