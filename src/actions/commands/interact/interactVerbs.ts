import type { VerbDescriptor } from '../../command/tables/verbTable';

const code = 'VALIDATION_ERROR';

export const verbs: readonly VerbDescriptor[] = [
  { action: 'showloading', description: 'Show loading indicator', fields: [] },
  { action: 'hideloading', description: 'Hide loading indicator', fields: [] },
  {
    action: 'dialog',
    description: 'Show dialog',
    checks: [
      { field: 'message', message: 'Dialog message is required', code, holds: ({ message }) => message != null },
    ],
    fields: [
      { name: 'title', type: 'text', label: 'Title' },
      { name: 'message', type: 'text', label: 'Message', required: true },
      { name: 'buttons', type: 'object', label: 'Buttons' },
      { name: 'cancelable', type: 'boolean', label: 'Cancelable' },
      { name: 'custom', type: 'boolean', label: 'Force custom (non-native) dialog' },
    ],
  },
  {
    action: 'inputdialog',
    description: 'Show input dialog',
    fields: [
      { name: 'title', type: 'text', label: 'Title' },
      { name: 'message', type: 'text', label: 'Message' },
      { name: 'placeholder', type: 'text', label: 'Placeholder' },
      { name: 'buttons', type: 'object', label: 'Buttons', required: true },
      { name: 'properties', type: 'object', label: 'Input Properties' },
    ],
  },
  {
    action: 'bottommodal',
    description: 'Show bottom modal with applet',
    checks: [
      {
        field: 'applet',
        message: 'Applet config is required for bottom modal',
        code,
        holds: ({ applet }) => applet != null,
      },
    ],
    fields: [
      { name: 'applet', type: 'object', label: 'Applet Config', required: true },
      { name: 'options', type: 'object', label: 'Modal Options' },
    ],
  },
  {
    action: 'toast',
    description: 'Show toast message',
    checks: [{ field: 'message', message: 'Toast message is required', code, holds: ({ message }) => message != null }],
    fields: [{ name: 'message', type: 'text', label: 'Message', required: true }],
  },
  {
    action: 'notify',
    description: 'Display or schedule a local notification',
    checks: [
      { field: 'title', message: 'Notification title is required', code, holds: ({ title }) => title != null },
      { field: 'body', message: 'Notification body is required', code, holds: ({ body }) => body != null },
    ],
    fields: [
      { name: 'title', type: 'text', label: 'Title', required: true },
      { name: 'body', type: 'text', label: 'Body', required: true },
      { name: 'image', type: 'text', label: 'Image URL' },
      { name: 'date', type: 'date', label: 'Absolute trigger date (future = scheduled)' },
      { name: 'after', type: 'number', label: 'Relative delay in ms from now (wins over date)' },
      { name: 'persist', type: 'boolean', label: 'Persist + reconcile (default fire-and-forget)' },
      { name: 'widgetKey', type: 'text', label: 'Source widget key (attribution)' },
      { name: 'id', type: 'text', label: 'Stable reminder id (dedup/replace/cancel)' },
      { name: 'nav', type: 'object', label: 'Tap navigation route' },
    ],
  },
  {
    action: 'cancelnotify',
    description: 'Cancel a persisted scheduled notification by id',
    checks: [{ field: 'id', message: 'Reminder id is required to cancel', code, holds: ({ id }) => id != null }],
    fields: [{ name: 'id', type: 'text', label: 'Reminder id to cancel', required: true }],
  },
  {
    action: 'vibrate',
    description: 'Trigger haptic feedback',
    fields: [{ name: 'type', type: 'text', label: 'Feedback Type' }],
  },
  {
    action: 'playsound',
    description: 'Play sound',
    checks: [{ field: 'name', message: 'Sound name is required', code, holds: ({ name }) => name != null }],
    fields: [{ name: 'name', type: 'text', label: 'Sound Name', required: true }],
  },
];
