import type { OwnCheck, VerbDescriptor, VerbTable } from '@/actions/command/tables/verbTable';

const cardFor = (what: string): OwnCheck => ({
  field: 'card',
  message: `Card context is required for ${what}`,
  code: 'context_required',
  holds: (_, { card }) => card,
});

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'getorder',
    description: 'Generate order from bag data with pricing calculation',
    checks: [
      {
        field: 'cardMaster',
        message: 'CardMaster context is required for order generation',
        code: 'context_required',
        holds: (_, { card }) => card?.masterId,
      },
      {
        field: 'general',
        message: 'Items or totalPrice is required for order generation',
        code: 'missing_param',
        holds: ({ items, totalPrice }) => (items ?? totalPrice) != null,
      },
    ],
    fields: [
      { name: 'items', type: 'array', label: 'Order Items' },
      { name: 'totalPrice', type: 'number', label: 'Total Price' },
      { name: 'fulfillment', type: 'object', label: 'Fulfillment' },
    ],
  },
  {
    action: 'request',
    description: 'Request payment with method and provider coordination',
    checks: [
      cardFor('payment processing'),
      {
        field: 'general',
        message: 'Payment amount is required',
        code: 'missing_param',
        holds: ({ amount, totalPrice }) => (amount ?? totalPrice) != null,
      },
    ],
    fields: [
      { name: 'totalPrice', type: 'number', label: 'Total Price', required: true },
      { name: 'order', type: 'object', label: 'Pre-built Order' },
      { name: 'items', type: 'array', label: 'Order Items' },
      { name: 'currency', type: 'text', label: 'Currency' },
      { name: 'store', type: 'object', label: 'Store Info' },
      { name: 'subtotalPrice', type: 'number', label: 'Subtotal' },
      { name: 'shippingPrice', type: 'number', label: 'Shipping' },
      { name: 'totalTax', type: 'number', label: 'Tax' },
      { name: 'methods', type: 'array', label: 'Restricted Methods' },
      { name: 'destinationId', type: 'text', label: 'P2P Destination' },
      { name: 'idempotencyKey', type: 'text', label: 'Idempotency Key' },
      { name: 'options', type: 'object', label: 'Payment Options' },
      { name: 'country', type: 'text', label: 'Country' },
      { name: 'limits', type: 'object', label: 'Payment Limits' },
    ],
  },
  {
    action: 'authorize',
    description: 'Show payment authorization modal',
    checks: [cardFor('payment action')],
    fields: [
      { name: 'totalPrice', type: 'number', label: 'Total Price', required: true },
      { name: 'business', type: 'object', label: 'Business' },
    ],
  },
  {
    action: 'preview',
    description: 'Show payment preview modal with cost breakdown',
    checks: [cardFor('preview')],
    fields: [
      { name: 'totalPrice', type: 'number', label: 'Total Price', required: true },
      { name: 'items', type: 'array', label: 'Items' },
    ],
  },
  {
    action: 'requestpay',
    description: 'Show payment request modal',
    checks: [cardFor('payment action')],
    fields: [
      { name: 'totalPrice', type: 'number', label: 'Total Price', required: true },
      { name: 'items', type: 'array', label: 'Items' },
    ],
  },
  {
    action: 'addvalue',
    description: 'Show add value modal for stored value top-up',
    checks: [cardFor('payment action')],
    fields: [
      { name: 'pricings', type: 'array', label: 'Pricing Tiers' },
      { name: 'limits', type: 'object', label: 'Limits' },
    ],
  },
  {
    action: 'send',
    description: 'Send payment to recipient (P2P transfer)',
    checks: [
      cardFor('send'),
      {
        field: 'cardMaster',
        message: 'CardMaster context is required for send',
        code: 'context_required',
        holds: (_, { card }) => card?.masterId,
      },
      {
        field: 'amount',
        message: 'Amount must be greater than 0',
        code: 'validation_error',
        holds: ({ amount }) => Number(amount) > 0,
      },
      {
        field: 'recipient',
        message: 'Either toCardId or toMobile is required',
        code: 'missing_param',
        holds: ({ toCardId, toMobile }) => toCardId || toMobile,
      },
    ],
    fields: [
      { name: 'amount', type: 'number', label: 'Amount', required: true },
      { name: 'toCardId', type: 'text', label: 'Recipient Card ID' },
      { name: 'toMobile', type: 'text', label: 'Recipient Mobile' },
      { name: 'idempotencyKey', type: 'text', label: 'Idempotency Key' },
    ],
  },
];

export const unsupported: VerbTable['unsupported'] = { message: 'Unsupported payment action', code: 'action_invalid' };
