/** What a card has for those who are at one of the brand's places: for guests, and for who works there. */
import type { WidgetPlan } from '../brands/brand';
import { worldId } from '../ids';
import type { ProgrammePart } from './programme';

const icon = (name: string) => ({ style: 'icon', props: { name, type: 'material' } });
const toast = (message: string) => ({ object: 'interact', action: 'toast', data: { message } });

const GYM = 'strideon';
const gymId = worldId('place', GYM, 'Tanjong Pagar');

/** By the tag at the entrance, or the code beside it where the phone reads no tags. */
const WITH_THE_SIGN = [
  {
    object: 'nfc',
    action: 'read',
    key: 'sign',
    data: {
      options: {
        description: 'Hold your phone to the sign at the entrance.',
        decode: true,
        content: true,
        requireDecodedContent: true,
        fallback: true,
      },
    },
  },
  {
    object: 'location',
    action: 'checkin',
    // Another brand's sign is refused here, and asks for no card of that brand.
    data: { spot: '{{sign.data.spot}}', cardMasterIds: '{{sign.data.cardMasterIds}}', cardRequired: false },
  },
];

const AT_THE_GYM: readonly WidgetPlan[] = [
  { kind: 'scanner', order: 9 },
  {
    kind: 'checkin',
    param: {
      checkIn: { actions: WITH_THE_SIGN },
      checkOut: { actions: [{ object: 'location', action: 'removespot', data: {} }] },
    },
  },
  {
    kind: 'action',
    key: 'towel',
    label: 'A fresh towel',
    icon: icon('dry_cleaning'),
    requires: { checkIn: true },
    param: toast('A towel is waiting for you at the desk.'),
  },
  {
    kind: 'action',
    key: 'quiet',
    label: 'Quiet hours',
    icon: icon('bedtime'),
    requires: { checkIn: false },
    param: toast('Come between two and five: it is empty then.'),
  },
  {
    kind: 'checkin',
    key: 'shift',
    requires: { acl: true },
    param: {
      session: 'shift',
      checkIn: {
        label: 'On shift',
        actions: [{ object: 'card', action: 'clockin', data: { placeId: gymId, name: 'Strideon Tanjong Pagar' } }],
      },
      checkOut: { label: 'Begin shift', actions: [{ object: 'card', action: 'clockout', data: {} }] },
    },
  },
  {
    kind: 'action',
    key: 'lockers',
    label: 'Lockers',
    icon: icon('lock_open'),
    requires: { acl: true, clockIn: true },
    param: toast('All lockers are open.'),
  },
];

export const presence: ProgrammePart = (key) => (key === GYM ? { widgets: AT_THE_GYM } : {});

/** The card of somebody who works at the gym says so in its token. */
export const STAFF = { staffId: worldId('staff', GYM), widgets: ['shift', 'lockers'] };
