import type { VerbDescriptor } from '@/actions/command/tables/verbTable';

const ORDER = { name: 'orderId', type: 'text', label: 'Order ID' } as const;
const PAYMENT = { name: 'paymentId', type: 'text', label: 'Payment ID' } as const;
const NAMES_ORDER = { oneOf: [['orderId', 'paymentId']] } as const;

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'at',
    description: 'Check in at location (alias for bag.checkin)',
    validation: { context: ['card'] },
    fields: [
      { name: 'spot', type: 'object', label: 'Location spot' },
      { name: 'fulfillments', type: 'array', label: 'Fulfillment types' },
    ],
  },
  {
    action: 'card',
    description: 'Order card with pricing calculation and payment processing',
    validation: { context: ['card'], oneOf: [['pricingName', 'pricing']] },
    fields: [
      { name: 'pricingName', type: 'text', label: 'Pricing Name' },
      { name: 'pricing', type: 'number', label: 'Pricing Amount' },
      { name: 'quantity', type: 'number', label: 'Quantity' },
    ],
  },
  {
    action: 'products',
    description: 'Place order for products',
    validation: { context: ['card'], oneOf: [['items', 'bagId']] },
    fields: [
      { name: 'bagId', type: 'text', label: 'Bag ID' },
      { name: 'items', type: 'text', label: 'Items (JSON array)' },
    ],
  },
  {
    action: 'commit',
    description: 'Commit order after successful payment',
    validation: NAMES_ORDER,
    fields: [
      ORDER,
      PAYMENT,
      { name: 'paymentMethod', type: 'text', label: 'Payment Method' },
      { name: 'transactionId', type: 'text', label: 'Transaction ID' },
    ],
  },
  {
    action: 'cancel',
    description: 'Cancel order with cleanup and rollback',
    validation: NAMES_ORDER,
    fields: [ORDER, PAYMENT],
  },
  {
    action: 'store',
    description: 'Store selector UI for place selection',
    validation: { context: ['card'] },
    fields: [
      { name: 'category', type: 'text', label: 'Place Category' },
      { name: 'plural', type: 'text', label: 'Plural Label' },
      { name: 'types', type: 'array', label: 'Place Types' },
      { name: 'options', type: 'object', label: 'UI Options' },
    ],
  },
];
