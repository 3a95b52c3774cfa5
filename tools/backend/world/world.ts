/**
 * The invented world that the backend starts with. Its ids never change; its offers, tickets
 * and messages lie around the day on which it is built.
 */
import { mapSettings } from '../geocoding/services';
import { WORLD_ORIGIN } from '../http/origin';
import { cardMasters, merchants } from './cardMasters';
import { commands } from './commands';
import { startOfDay, type WorldRow, worldId } from './ids';
import { messages } from './messages';
import { offerCases } from './offerCases';
import { offers } from './offers';
import { people } from './people';
import { places } from './places';
import { products } from './products';
import { paymentCredentials, paymentSettings } from './programmes/payments';
import { rewards } from './rewards';

export type World = readonly WorldRow[];

/** What the server adds to the settings that the app ships with. */
const SETTINGS = {
  App: {
    preference: { scan: true },
    message: { oversizedContentThresholdMB: 2 },
    location: { providers: mapSettings(WORLD_ORIGIN) },
  },
  APIs: {},
  Discover: { enableCustom: true },
  Payments: paymentSettings,
  Credentials: paymentCredentials,
};

const settings = (): WorldRow[] =>
  Object.entries(SETTINGS).map(([kind, data]) => ({
    owner: null,
    row: { id: worldId('settings', kind), _model: 'settings', kind, data },
  }));

/** The records that everybody gets, signed in or not. */
export const publicWorld = (): World => [...settings(), ...cardMasters(), ...merchants()];

export function buildWorld(now = Date.now()): World {
  const today = startOfDay(now);
  return [
    ...publicWorld(),
    ...places(today),
    ...products(),
    ...people(today),
    ...offers(today),
    ...offerCases(now),
    ...rewards(today),
    ...messages(today),
    ...commands(today),
  ];
}
