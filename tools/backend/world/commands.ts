/** Commands that the server keeps: behind printed codes, and waiting for somebody to come back. */
import type { PlainObject } from '@/core/util/objects';
import { masterId } from './cardMasters';
import { DAY, iso, type WorldRow, worldId } from './ids';
import { MACHINES, machineCommand } from './machines';
import { offerTemplateId } from './offers';
import { cardId, personId } from './people';
import { picture } from './pictures';
import { tableCommands } from './tables';

const dialog = (title: string, message: string, more: PlainObject = {}) => ({
  object: 'interact',
  action: 'dialog',
  data: { title, message, ...more },
});

const teaCard = { cardRequired: true, cardMasterIds: [masterId('kettlewren')] };

/** By the names that their ids are made of. */
const intents = (today: number): Record<string, PlainObject> => ({
  hello: { command: { ...dialog('Hello', 'This code works.'), ttl: 5 } },
  /** Only a chain of commands, which the app runs by its stored copy. */
  chain: {
    command: {
      data: {},
      actions: [
        { object: 'interact', action: 'toast', data: { message: 'One moment' } },
        dialog('Kettlewren', 'A table by the window is free.', teaCard),
      ],
    },
  },
  once: {
    definition: { object: 'offer', action: 'request', data: teaCard },
    tokens: ['first', 'second', 'third'],
    command: {
      object: 'offer',
      action: 'request',
      data: { ...teaCard, offerId: offerTemplateId('kettlewren', 'Second pot') },
    },
  },
  disabled: { disabled: true, command: dialog('Never', 'Nobody sees this.') },
  ended: { endTime: iso(today - DAY), command: dialog('Too late', 'Nobody sees this.') },
  early: { startTime: iso(today + 30 * DAY), command: dialog('Too early', 'Nobody sees this yet.') },
});

const machineCommands = () => Object.fromEntries(Object.keys(MACHINES).map((id) => [id, machineCommand(id)]));

export const intentId = (name: string): string => worldId('intent', name);

/** What waits for Noor, newest first. */
const waiting = (): [name: string, object: string, action: string, data: PlainObject, more?: PlainObject][] => [
  [
    'tea',
    'engage',
    'zarbo',
    {
      masterId: masterId('kettlewren'),
      avatarName: 'Kettlewren',
      avatarImage: picture('kettlewren-logo'),
      title: 'The garden is open until nine',
      image: { source: picture('kettlewren-hero') },
    },
  ],
  /** Says nothing. */
  [
    'ramen',
    'engage',
    'zarbo',
    { object: 'card', masterId: masterId('umaroku'), ids: [cardId('noor', 'umaroku')] },
    { cardId: cardId('noor', 'umaroku') },
  ],
  [
    'film',
    'engage',
    'ticket',
    { object: 'offer', ids: [worldId('offer', 'noor', 'cinevane', 'Harbour of Glass F12')] },
  ],
  ['pot', 'engage', 'action', dialog('Kettlewren', 'Your first pot is on the house.', teaCard)],
  ['nothing', 'engage', 'action', {}],
  [
    'cup',
    'action',
    'defer',
    {
      object: 'offers',
      action: 'redeem',
      data: { id: worldId('offer', 'noor', 'morrowbean', 'A cup on us'), personId: personId('noor'), options: {} },
    },
  ],
  ['torn', 'action', 'defer', { data: { id: 'of what?' } }],
];

/** Told to Mira, whichever card she looks at. */
const NOTICES = [
  { title: 'The pool is open again', body: 'Every day from seven to ten.' },
  { title: 'Breakfast in bed', body: 'Tell the front desk the evening before.' },
];

export const commands = (today: number): WorldRow[] => [
  ...NOTICES.map((data, index) => ({
    owner: personId('mira'),
    row: {
      id: worldId('notice', data.title),
      _model: 'action',
      object: 'engage',
      action: 'notify',
      data,
      personId: personId('mira'),
      createdAt: iso(today - (index + 1) * DAY),
    },
  })),
  ...Object.entries(intents(today)).map(([name, intent]) => ({
    owner: null,
    row: { ...intent, id: intentId(name), _model: 'intent' },
  })),
  ...Object.entries({ ...machineCommands(), ...tableCommands() }).map(([id, command]) => ({
    owner: null,
    row: { id, _model: 'intent', command },
  })),
  ...waiting().map(([name, object, action, data, more], index) => ({
    owner: personId('noor'),
    row: {
      id: worldId('action', name),
      _model: 'action',
      object,
      action,
      data,
      personId: personId('noor'),
      createdAt: iso(today - (index + 1) * DAY),
      ...more,
    },
  })),
];
