import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { engagementCallbacks } from './answers';

const done: unknown[] = [];
const call =
  (name: string) =>
  async (...given: unknown[]): Promise<void> => {
    done.push([name, ...given]);
  };
const services = {
  cardService: { acceptCard: call('acceptCard'), declineCard: call('declineCard') },
  offerService: { markOfferAsViewed: call('markOfferAsViewed') },
  rewardService: { notifyStamps: call('notifyStamps') },
};
const bus = new OrvikEventEmitter();
for (const event of [Events.ENGAGEMENT_ACCEPTED, Events.ENGAGEMENT_DECLINED]) {
  bus.on(event, (data) => done.push([event, data]));
}
const { onAccept, onDecline } = engagementCallbacks(
  services as unknown as Parameters<typeof engagementCallbacks>[0],
  bus,
);

beforeEach(() => done.splice(0));

const accepted = (skipRediscovery: boolean) => [Events.ENGAGEMENT_ACCEPTED, { engageId: 'e', skipRediscovery }];
const declined = [Events.ENGAGEMENT_DECLINED, { engageId: 'e' }];

it.each([
  { object: 'card', answer: onAccept, result: [accepted(false), ['acceptCard', 'e']] },
  { object: 'card', answer: onDecline, result: [['declineCard', 'e'], declined] },
  { object: 'offer', ids: ['o1', 'o2'], answer: onAccept, result: [accepted(true), ['markOfferAsViewed', 'o1']] },
  { object: 'offer', ids: [], answer: onAccept, result: [accepted(true)] },
  { object: 'offer', ids: ['o1'], answer: onDecline, result: [declined] },
  { object: 'reward', ids: ['r'], answer: onAccept, result: [accepted(true), ['notifyStamps', 'r', 'n', true]] },
  { object: 'reward', ids: ['r'], answer: onDecline, result: [['notifyStamps', 'r', 'n', false], declined] },
])('$answer.name of a $object with $ids', async ({ object, ids = [], answer, result }) => {
  await answer({ engageId: 'e', object, data: { ids, notifyId: 'n' } });
  expect(done).toEqual(result);
});
