import type { VerbDescriptor } from '@/actions/command/tables/verbTable';

const BAG = { name: 'bag', type: 'text', label: 'Bag name' } as const;
const ITEMS = { name: 'items', type: 'text', label: 'Items (JSON array)', required: true } as const;

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'build',
    description: 'Build shopping cart',
    validation: { context: ['card'] },
    fields: [{ name: 'items', type: 'text', label: 'Items (JSON array)' }, BAG],
  },
  {
    action: 'additems',
    description: 'Add items to cart',
    validation: { context: ['card'], arrays: ['items'] },
    fields: [ITEMS, BAG],
  },
  {
    action: 'updateitems',
    description: 'Update items in cart',
    validation: { context: ['card'], arrays: ['items'] },
    fields: [ITEMS, BAG],
  },
  {
    action: 'removeitems',
    description: 'Remove items from cart',
    validation: { context: ['card'], arrays: ['items'] },
    fields: [ITEMS, BAG],
  },
  {
    action: 'checkin',
    description: 'Check in at location',
    validation: { context: ['card'] },
    fields: [
      { name: 'spot', type: 'text', label: 'Location spot (JSON)' },
      { name: 'fulfillments', type: 'text', label: 'Fulfillment types' },
    ],
  },
  { action: 'get', description: 'Get current bag', validation: { context: ['card'] }, fields: [BAG] },
  {
    action: 'use',
    description: 'Switch to bag',
    validation: { context: ['card'] },
    fields: [{ name: 'bag', type: 'text', label: 'Bag name', required: true }],
  },
  {
    action: 'open',
    description: 'Open bag interface',
    fields: [
      BAG,
      { name: 'cardId', type: 'text', label: 'Card ID' },
      { name: 'guest', type: 'boolean', label: 'Guest Mode' },
      { name: 'paymentMethods', type: 'text', label: 'Payment method types (JSON array)' },
    ],
  },
  {
    action: 'from',
    description: 'Load items from URL',
    validation: { context: ['card'] },
    fields: [{ name: 'url', type: 'text', label: 'Source URL', required: true }, BAG],
  },
  { action: 'clear', description: 'Remove all items from a bag', validation: { context: ['card'] }, fields: [BAG] },
];
