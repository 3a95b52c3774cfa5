import type { VerbDescriptor, VerbTable } from '../../command/tables/verbTable';

const code = 'MISSING_PARAM';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'call',
    description: 'Initiate a phone call',
    checks: [
      {
        field: 'data.number',
        message: 'Phone number is required for call action',
        code,
        holds: ({ number }) => number != null,
      },
    ],
    fields: [{ name: 'number', type: 'text', label: 'Phone Number', required: true, placeholder: '+1234567890' }],
  },
  {
    action: 'email',
    description: 'Compose and send email',
    checks: [
      {
        field: 'data.address',
        message: 'Email address is required for email action',
        code,
        holds: ({ address }) => address != null,
      },
    ],
    fields: [
      { name: 'address', type: 'email', label: 'Email Address', required: true, placeholder: 'anna@example.com' },
      { name: 'subject', type: 'text', label: 'Subject', placeholder: 'Email Subject' },
      { name: 'body', type: 'text', label: 'Body', placeholder: 'Email body content' },
    ],
  },
  {
    action: 'sms',
    description: 'Send SMS message',
    checks: [
      {
        field: 'data.recipients',
        message: 'Recipients array is required for sms action',
        code,
        holds: ({ recipients }) => Array.isArray(recipients),
      },
    ],
    fields: [
      {
        name: 'recipients',
        type: 'text',
        label: 'Recipients (JSON array)',
        required: true,
        placeholder: '+1234567890',
      },
      { name: 'body', type: 'text', label: 'Message', placeholder: 'SMS message content' },
    ],
  },
  {
    action: 'chat',
    description: 'Open chat interface',
    checks: [
      {
        field: 'data',
        message: 'Either app or web configuration is required for chat action',
        code,
        holds: ({ app, web }) => (app ?? web) != null,
      },
    ],
    fields: [
      { name: 'name', type: 'text', label: 'Chat App Name', placeholder: 'WhatsApp' },
      {
        name: 'app',
        type: 'text',
        label: 'App Configuration (JSON)',
        placeholder: '{"uri": "whatsapp://send?phone=1234567890"}',
      },
      {
        name: 'web',
        type: 'text',
        label: 'Web Configuration (JSON)',
        placeholder: '{"uri": "https://wa.me/1234567890"}',
      },
    ],
  },
  {
    action: 'messaging',
    description: 'Share message via iOS share sheet',
    checks: [
      {
        field: 'data.message',
        message: 'Message content is required for messaging action',
        code,
        holds: ({ message }) => message != null,
      },
    ],
    fields: [
      { name: 'message', type: 'text', label: 'Message Content', required: true, placeholder: 'Message to share' },
      { name: 'subject', type: 'text', label: 'Subject', placeholder: 'Optional subject line' },
    ],
  },
];

export const unsupported: VerbTable['unsupported'] = {
  message: 'Unsupported communicate action',
  code: 'UNSUPPORTED_ACTION',
};
