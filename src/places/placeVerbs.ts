import type { VerbDescriptor } from '@/actions/command/tables/verbTable';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'viewmap',
    description: 'View place on map',
    validation: { strings: ['placeId'] },
    fields: [{ name: 'placeId', type: 'text', label: 'Place ID', required: true }],
  },
  {
    action: 'viewnearest',
    description: 'View nearest place on map',
    validation: { strings: ['masterId'] },
    fields: [{ name: 'masterId', type: 'text', label: 'Card Master ID', required: true }],
  },
];
