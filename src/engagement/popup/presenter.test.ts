import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import type { AnsweringServices } from '../service/answers';
import type { Engage } from '../service/engagement';
import { presentApplet, presentPopUp, readRatingOptions } from './presenter';

const done: unknown[] = [];
const call =
  (name: string, answer?: unknown) =>
  async (...given: unknown[]): Promise<unknown> => {
    done.push([name, ...given]);
    return answer;
  };
const eventEmitter = new OrvikEventEmitter();
const services = {
  eventEmitter,
  personService: { getPersonId: () => 'p' },
  cardService: { acceptCard: call('accept', { outcome: 'accepted' }), markNotified: call('told') },
  offerService: { markOfferAsViewed: call('viewed') },
  rewardService: { notifyStamps: call('stamps') },
} as unknown as AnsweringServices;

beforeAll(() => globalI18nManager.init());
for (const event of [Events.ENGAGEMENT_ACCEPTED, Events.ENGAGEMENT_DECLINED, Events.ENGAGEMENT_CLOSED]) {
  eventEmitter.on(event, ({ engageId: _id, ...more }) => void done.push([event, more]));
}
beforeEach(() => done.splice(0));

const engagement = (object: string, data: object = {}): Engage => ({
  ...{ engageId: 'e', object, action: 'zarbo', cardId: 'c' },
  data: { ids: ['id', 'another'], masterId: 'm', avatarName: 'Tea', ...data },
});
const leaving = { skipRediscovery: true };
const accepted = (more: object) => [
  [Events.ENGAGEMENT_ACCEPTED, more],
  [Events.ENGAGEMENT_CLOSED, more],
];
const declined = [
  [Events.ENGAGEMENT_DECLINED, {}],
  [Events.ENGAGEMENT_CLOSED, {}],
];

interface Press {
  object: string;
  data?: object;
  button: string;
  result: unknown[];
  route?: string;
}

it.each<Press>([
  { object: 'offer', button: 'View', result: [['viewed', 'id'], ...accepted(leaving)], route: 'OfferDetail' },
  { object: 'offer', button: 'Later', result: declined },
  {
    ...{ object: 'reward', data: { notifyIds: ['s', 't'], levelIndex: 2 }, button: 'View', route: 'RewardDetail' },
    result: [['stamps', 'id', 's', true], ['stamps', 'id', 't', true], ...accepted(leaving)],
  },
  {
    ...{ object: 'reward', data: { notifyIds: ['s'] }, button: 'Later' },
    result: [['stamps', 'id', 's', false], ...declined],
  },
  {
    ...{ object: 'card', button: 'View card', route: 'MainApp' },
    result: [['accept', 'id'], ['told', ['id']], ...accepted(leaving)],
  },
  {
    ...{ object: 'card', data: { options: { sharer: { name: 'Kenji' } } }, button: 'Accept', route: 'MainApp' },
    result: [['accept', 'id'], ['told', ['id']], ...accepted(leaving)],
  },
  {
    ...{ object: 'card', button: 'Not now' },
    result: [
      ['told', ['id']],
      [Events.ENGAGEMENT_CLOSED, { sessionDismiss: true }],
    ],
  },
  { object: 'engage', data: { title: 'Open until nine' }, button: 'OK', result: accepted({}) },
  {
    ...{ object: 'offer', data: { options: { buttons: [{ text: 'No, thanks', action: 'decline' }, 7] } } },
    ...{ button: 'No, thanks', result: declined },
  },
])('"$button" on $object', async ({ object, data, button, result, route }) => {
  const pressed = presentPopUp(services, engagement(object, data))?.buttons.find(({ text }) => text === button);
  await pressed?.onPress();
  await Promise.resolve();
  expect(done).toEqual(result);
  expect(pressed?.leadsTo?.route).toBe(route);
});

it('leads to the form of a brand’s own card, and says who shared it', () => {
  const asked = jest.fn();
  const stop = eventEmitter.on(Events.CARD_ZARBO_ACCEPT, asked);
  const options = { managed: true, toAccept: true, step: 'register', sharer: { name: 'Kenji' } };
  expect(presentPopUp(services, engagement('card', { options }))).toBeNull();
  expect(asked).toHaveBeenCalledWith(
    expect.objectContaining({ cardId: 'c', masterId: 'm', toAccept: true, sharer: { name: 'Kenji' } }),
  );
  expect(presentPopUp(services, engagement('card', { options: { ...options, step: 'done' } }))).not.toBeNull();
  stop();
});

it.each([
  [
    { summary: 'A cup', imageUrl: 'cup.png' },
    { name: 'A cup', imageUrl: 'cup.png' },
  ],
  [{ imageUrl: 'cup.png' }, { name: '', imageUrl: 'cup.png' }],
  [{}, undefined],
])('shows of the welcome offer %j what there is', (welcomeOffer, shown) => {
  expect(presentPopUp(services, engagement('card', { options: { welcomeOffer } }))?.welcomeOffer).toEqual(shown);
});

it('has a page closed as it asks for, and told what it is about', () => {
  const options = { uri: 'https://tea.test', data: { cup: 1 }, cancelable: false };
  expect(presentApplet(engagement('engage', { options }))).toMatchObject({
    data: {
      applet: { id: 'e', uri: 'https://tea.test', param: { cup: 1 } },
      options: { hideHandle: false, enablePanDownToClose: false },
    },
  });
});

it('takes nothing from pages and links but what it knows', () => {
  const usual = { minRating: 4, showFeedbackForm: true, redirectToStore: true };
  expect(readRatingOptions({ minRating: '9', showFeedbackForm: 'no', onRate: 'alert(1)' })).toEqual(usual);
  expect(readRatingOptions({ minRating: 2, redirectToStore: false })).toEqual({
    ...usual,
    minRating: 2,
    redirectToStore: false,
  });
});
