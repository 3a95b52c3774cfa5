import type { VerbDescriptor } from '../../command/tables/verbTable';

const code = 'validation_error';
const MESSAGE = { name: 'message', type: 'text', label: 'Message', required: true } as const;
const ABOUT = [
  { name: 'topic', type: 'text', label: 'Topic' },
  { name: 'priority', type: 'text', label: 'Priority' },
] as const;

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'log',
    description: 'Log a message',
    checks: [{ field: 'message', message: 'Log message is required', code, holds: ({ message }) => message }],
    fields: [MESSAGE, ...ABOUT],
  },
  {
    action: 'event',
    description: 'Track an analytics event',
    checks: [{ field: 'name', message: 'Event name is required', code, holds: ({ name }) => name }],
    fields: [
      { name: 'name', type: 'text', label: 'Event Name', required: true },
      { name: 'data', type: 'object', label: 'Event Data' },
      { name: 'defn', type: 'object', label: 'Event Definition' },
    ],
  },
  {
    action: 'watch',
    description: 'Watch/monitor an event or error',
    checks: [{ field: 'message', message: 'Watch message is required', code, holds: ({ message }) => message }],
    fields: [
      MESSAGE,
      { name: 'error', type: 'object', label: 'Error' },
      { name: 'data', type: 'object', label: 'Data' },
      ...ABOUT,
    ],
  },
];
