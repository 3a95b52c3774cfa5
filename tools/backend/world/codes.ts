/** Codes that hang about in the invented world: on tables and doors, on leaflets and packets, and as tags. */
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { encrypt } from '@/core/crypto/codeCipher';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { encodePayload, type WrittenPayload } from '@/scanning/ownCodes';
import { masterId } from './cardMasters';
import { intentId } from './commands';
import { DAY, worldId } from './ids';
import { MACHINES, machineCommand } from './machines';
import { caseTemplateId } from './offerCases';
import { storeOf, table, tableCommands } from './tables';

/** Of all builds that speak to this backend. */
const SEAL = 'local';

interface WorldCode {
  /** For people who look for it. */
  readonly what: string;
  readonly type: BarcodeType;
  readonly value: string;
}

const link = (id: string, query = ''): string => `https://${BASE_SETTINGS.App.ownCodes.host}/${id}${query}`;

/** As the product itself makes them. */
function sealed(id: string, payload: WrittenPayload): string {
  const { iv, encrypted } = encrypt(JSON.stringify({ id, ...payload }), SEAL);
  return link(id, `?p=${encodeURIComponent(`${iv}:${encrypted}`)}`);
}

const whatIs = (id: string): string => MACHINES[id]?.what ?? id;

const tableCode = (id: keyof ReturnType<typeof tableCommands>): string => sealed(id, tableCommands()[id]);

/** As it stands on the machine's display, for whoever is before it. */
const machine = (id: string): string => sealed(id, machineCommand(id));

const bill = {
  cardMasterIds: [masterId('pixelyard')],
  cardRequired: true,
  title: 'Pixelyard Arcade',
  currency: 'SGD',
  items: [
    { title: 'An hour of pinball', quantity: 2, unitPrice: 18 },
    { title: 'Ginger ale', quantity: 1, unitPrice: 4.5 },
  ],
};

const staff = {
  cardMasterIds: [masterId('morrowbean')],
  cardRequired: true,
};

const note = (title: string, message: string) => ({ object: 'interact', action: 'dialog', data: { title, message } });

/** Lets those in who have a ticket for the film. */
function hall(film: string, quarter?: string): WrittenPayload {
  const spot = { placeId: worldId('place', 'cinevane', quarter ?? ''), type: 'seat', name: 'Hall 3', ttl: 180 };
  const ticket = { masterIds: [caseTemplateId(film)], through: 'qrcode' };
  const data = { ...(quarter && { spot }), ticket, cardMasterIds: [masterId('cinevane')] };
  return { object: 'engage', action: 'checkin', data };
}

const TIDE = 'The Long Tide';

/** By the names that journeys call them. */
export const codes = (now = Date.now()) =>
  ({
    table: {
      what: 'Table 12 at Umaroku, where people order',
      type: 'QRCODE',
      value: tableCode('umaroku-12'),
    },
    neighbour: {
      what: 'Table 14, beside it',
      type: 'QRCODE',
      value: tableCode('umaroku-14'),
    },
    minute: {
      what: 'Table 15, which is free for a minute',
      type: 'QRCODE',
      value: tableCode('umaroku-15'),
    },
    door: {
      what: 'The door of Umaroku: says that somebody is there, and leads nowhere',
      type: 'QRCODE',
      value: sealed('umaroku-door', { object: 'location', action: 'checkin', data: table('umaroku', 0) }),
    },
    gym: {
      what: 'The sign at the entrance of Strideon, which is a tag, too',
      type: 'QRCODE',
      value: sealed('strideon-door', {
        object: 'location',
        action: 'checkin',
        data: {
          spot: { placeId: storeOf('strideon'), name: 'The gym', resourceId: 'strideon-door', ttl: 180 },
          cardMasterIds: [masterId('strideon')],
        },
      }),
    },
    plain: {
      what: 'Table 16 without a link, as some tags have it',
      type: 'QRCODE',
      value: JSON.stringify(table('umaroku', 16).spot),
    },
    other: {
      what: 'A table of another brand',
      type: 'QRCODE',
      value: tableCode('morrowbean-3'),
    },
    ended: {
      what: 'A leaflet of last week',
      type: 'QRCODE',
      value: sealed('leaflet', { ...note('Too late', 'Nobody sees this.'), endTime: new Date(now - 7 * DAY) }),
    },
    note: {
      what: 'A note that anybody can write',
      type: 'QRCODE',
      value: link('note', `?q=${encodeURIComponent(encodePayload(note('A note', 'Anybody can write this.')))}`),
    },
    hello: { what: 'A code that only the server can read', type: 'QRCODE', value: link(intentId('hello')) },
    once: {
      what: 'A second pot of tea, for the first who scans it',
      type: 'QRCODE',
      value: link(intentId('once'), '?o=first'),
    },
    vending: { what: whatIs('UM-0417'), type: 'QRCODE', value: machine('UM-0417') },
    fridge: { what: whatIs('UM-0733'), type: 'QRCODE', value: machine('UM-0733') },
    busyMachine: { what: whatIs('UM-0501'), type: 'QRCODE', value: machine('UM-0501') },
    cellarFridge: { what: whatIs('UM-0888'), type: 'QRCODE', value: machine('UM-0888') },
    hall: {
      what: `The door to “${TIDE}” at Cinevane Joo Chiat, which lets in without a network, too`,
      type: 'QRCODE',
      value: sealed('cinevane-hall', hall(TIDE, 'Joo Chiat')),
    },
    openHall: {
      what: 'The same, in a code that anybody can print: the person decides',
      type: 'QRCODE',
      value: link('cinevane-open', `?q=${encodeURIComponent(encodePayload(hall(TIDE, 'Joo Chiat')))}`),
    },
    anyHall: { what: 'The same, without the place', type: 'QRCODE', value: sealed('cinevane-any', hall(TIDE)) },
    otherHall: {
      what: 'The same film at Cinevane Orchard, for which nobody has a ticket',
      type: 'QRCODE',
      value: sealed('cinevane-orchard', hall(TIDE, 'Orchard')),
    },
    endedHall: {
      what: 'The door of yesterday',
      type: 'QRCODE',
      value: sealed('cinevane-ended', { ...hall(TIDE, 'Joo Chiat'), endTime: new Date(now - DAY) }),
    },
    bar: { what: 'The bar of Morrowbean, for “Cup from the bar”', type: 'CODE128', value: 'MORROWBEAN-BAR-1' },
    locker: {
      what: 'A locker at Morrowbean, for “Locker for a day”: a tag',
      type: 'QRCODE',
      value: 'MORROWBEAN-LOCKER-7',
    },
    counter: {
      what: 'The counter of Morrowbean, for “Three flat whites”',
      type: 'QRCODE',
      value: sealed('morrowbean-counter', {
        object: 'offer',
        action: 'redeem',
        data: {
          masterIds: [caseTemplateId('Three flat whites')],
          through: { id: 'morrowbean-counter', type: 'pos' },
          actions: [note('Morrowbean', 'Your cup is on its way.')],
        },
      }),
    },
    staff: {
      what: 'For the phones of Morrowbean’s staff: takes money at the counter',
      type: 'QRCODE',
      value: sealed('morrowbean-staff', { object: 'pay', action: 'authorize', data: staff }),
    },
    bill: {
      what: 'A bill at the till of Pixelyard',
      type: 'QRCODE',
      value: sealed('pixelyard-bill', { object: 'pay', action: 'preview', data: bill }),
    },
    menu: { what: 'The menu, on a page of the brand', type: 'QRCODE', value: 'https://umaroku.example/menu' },
    packet: { what: 'A packet of noodles', type: 'EAN13', value: '4006381333931' },
    text: { what: 'A text, for a tag', type: 'QRCODE', value: 'Bring your own cup' },
  }) satisfies Readonly<Record<string, WorldCode>>;
