import { getValue } from '@/core/util/objects';
import type { OwnCheck, VerbDescriptor } from '../../command/tables/verbTable';

const code = 'missing_param';
const MODE = {
  name: 'mode',
  type: 'select',
  label: 'Travel Mode',
  options: ['driving', 'walking', 'transit'],
} as const;
const PLACE = { name: 'placeId', type: 'text', label: 'Place ID', required: true } as const;
const CARD = { name: 'cardId', type: 'text', label: 'Card ID' } as const;
const MASTERS = { name: 'cardMasterIds', type: 'text', label: 'Card Master IDs (JSON)' } as const;
const FULFILLMENTS = { name: 'fulfillments', type: 'text', label: 'Fulfillments (JSON)' } as const;
const NAMES_PLACE: OwnCheck = {
  field: 'placeId',
  message: 'Place ID is required for check-in',
  code,
  holds: ({ spot, placeId }) => getValue(spot, 'placeId') || placeId,
};

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'navigate',
    description: 'Navigate to destination with ETA',
    checks: [
      {
        field: 'destination',
        message: 'Destination is required for navigation',
        code,
        holds: ({ to, destination }) => to || destination,
      },
    ],
    fields: [
      { name: 'to', type: 'text', label: 'Destination', required: true, placeholder: 'lat,lng or placeId' },
      MODE,
      {
        name: 'provider',
        type: 'select',
        label: 'Navigation App',
        options: ['apple-maps', 'google-maps', 'waze', 'citymapper', 'here-maps', 'uber', 'lyft', 'transit'],
      },
      { name: 'options.avoidTolls', type: 'boolean', label: 'Avoid Tolls' },
      { name: 'options.avoidHighways', type: 'boolean', label: 'Avoid Highways' },
      { name: 'options.preferFastestRoute', type: 'boolean', label: 'Prefer Fastest Route' },
    ],
  },
  {
    action: 'current',
    description: 'Get current GPS location',
    fields: [
      { name: 'enableHighAccuracy', type: 'boolean', label: 'High Accuracy GPS' },
      { name: 'timeout', type: 'number', label: 'Timeout (ms)', placeholder: '10000' },
      { name: 'maximumAge', type: 'number', label: 'Maximum Age (ms)', placeholder: '60000' },
    ],
  },
  {
    action: 'checkin',
    description: 'Check in at place',
    checks: [NAMES_PLACE],
    fields: [
      PLACE,
      CARD,
      MASTERS,
      FULFILLMENTS,
      { name: 'spot.placeId', type: 'text', label: 'Spot Place ID' },
      { name: 'spot.position', type: 'text', label: 'Spot Position (JSON)' },
      { name: 'options.noEvent', type: 'boolean', label: 'Suppress Events' },
    ],
  },
  {
    action: 'setspot',
    description: 'Set current spot/geofence (alias for checkin)',
    checks: [NAMES_PLACE],
    fields: [PLACE, CARD, MASTERS, FULFILLMENTS],
  },
  {
    action: 'removespot',
    description: 'Remove spot/geofence (check out)',
    fields: [CARD, { name: 'placeId', type: 'text', label: 'Place ID (optional - removes only this spot)' }, MASTERS],
  },
  {
    action: 'distance',
    description: 'Calculate distance to location',
    checks: [
      {
        field: 'to',
        message: 'Destination coordinates required for distance calculation',
        code,
        holds: ({ to }) => to,
      },
    ],
    fields: [
      { name: 'to', type: 'text', label: 'Destination', required: true },
      { name: 'from', type: 'text', label: 'From Location' },
    ],
  },
  {
    action: 'duration',
    description: 'Calculate travel duration',
    checks: [
      {
        field: 'to',
        message: 'Destination coordinates required for duration calculation',
        code,
        holds: ({ to }) => to,
      },
    ],
    fields: [
      { name: 'to', type: 'text', label: 'Destination', required: true },
      { name: 'from', type: 'text', label: 'From Location' },
      MODE,
      { name: 'cardId', type: 'text', label: 'Card ID (for place context)' },
    ],
  },
  {
    action: 'nearestplaces',
    description: 'Find nearest places',
    fields: [
      CARD,
      { name: 'cardMasterId', type: 'text', label: 'Card Master ID' },
      { name: 'radius', type: 'number', label: 'Search Radius (meters)', placeholder: '1000' },
      { name: 'limit', type: 'number', label: 'Result Limit', placeholder: '10' },
    ],
  },
  {
    action: 'address',
    description: 'Reverse geocode coordinates to address',
    fields: [{ name: 'of', type: 'text', label: 'Position (JSON)' }],
  },
  {
    action: 'position',
    description: 'Forward geocode address to coordinates',
    checks: [
      { field: 'address', message: 'Address is required for forward geocoding', code, holds: ({ address }) => address },
    ],
    fields: [
      { name: 'address', type: 'text', label: 'Address', required: true, placeholder: '1 Harbour Street, Singapore' },
    ],
  },
  {
    action: 'at',
    description: 'Check if user is at a place',
    checks: [
      { field: 'placeId', message: 'Place ID is required for presence check', code, holds: ({ placeId }) => placeId },
    ],
    fields: [PLACE, { name: 'table', type: 'text', label: 'Table/Spot label' }],
  },
  {
    action: 'currentspot',
    description: 'Resolve the current active spot/shift session as a location payload (no GPS)',
    fields: [
      { name: 'session', type: 'select', label: 'Session axis (default: shift→spot)', options: ['shift', 'spot'] },
    ],
  },
];
