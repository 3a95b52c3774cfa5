/** Machines that open for whoever lets them hold money, by the ids that their codes carry. */
import type { PlainObject } from '@/core/util/objects';
import { masterId } from './cardMasters';
import { worldId } from './ids';

export interface WorldMachine {
  /** As people look for it among the codes. */
  what: string;
  type: 'vending' | 'smartfridge';
  /** The place in which it stands. */
  quarter: string;
  street: string;
  lat: number;
  lng: number;
  /** What it wants to be sure of, in dollars. A fridge among colleagues wants nothing. */
  hold: number;
  /** Of each thing in it. */
  item: { title: string; price: number };
  /** As the world begins; the control address changes it. */
  state: MachineState;
  /** Opens for a balance without a word. */
  isFast?: boolean;
}

/** "away": it has lost its connection, and hears of no order. */
export type MachineState = 'ready' | 'busy' | 'away' | 'open';

export const MACHINES: Readonly<Record<string, WorldMachine>> = {
  'UM-0417': {
    what: 'A machine with hot broth, which holds S$20',
    type: 'vending',
    quarter: 'Broth Machine',
    street: '7 Outram Lane',
    lat: 1.2869,
    lng: 103.8311,
    hold: 20,
    item: { title: 'Hot broth', price: 4.5 },
    state: 'ready',
  },
  'UM-0733': {
    what: 'A fridge with a door among offices, which holds nothing and takes balances at once',
    type: 'smartfridge',
    quarter: 'Office Fridge',
    street: '2 Havelock Walk',
    lat: 1.2872,
    lng: 103.8328,
    hold: 0,
    item: { title: 'Cold soba', price: 6.8 },
    state: 'ready',
    isFast: true,
  },
  'UM-0501': {
    what: 'A machine that somebody else stands at',
    type: 'vending',
    quarter: 'Station Machine',
    street: '1 Station Lane',
    lat: 1.2855,
    lng: 103.8318,
    hold: 20,
    item: { title: 'Iced tea', price: 2.2 },
    state: 'busy',
  },
  'UM-0888': {
    what: 'A fridge in a cellar, where the connection gets lost',
    type: 'smartfridge',
    quarter: 'Cellar Fridge',
    street: '30 Cellar Steps',
    lat: 1.2849,
    lng: 103.8325,
    hold: 20,
    item: { title: 'Ramen for two', price: 12 },
    state: 'away',
  },
};

/** What its code asks for. The server knows that, too. */
export function machineCommand(id: string) {
  const { type, quarter, hold, isFast = false } = MACHINES[id] ?? {};
  const spot = { placeId: worldId('place', 'umaroku', quarter ?? ''), name: quarter, type, resourceId: id };
  const holdAmount = hold === 0 ? undefined : hold;
  const options: PlainObject = isFast ? { biometric: false } : {};
  const data = { machineId: id, machineType: type, currency: 'SGD', holdAmount, spot, options };
  return { object: 'machine', action: 'pay', data: { ...data, cardMasterIds: [masterId('umaroku')] } };
}
