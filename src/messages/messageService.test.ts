import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { standIns } from '@/platform/standIns';
import { DeferredOperationsService as queue } from '@/remote/deferred/queue';
import { followOrderedBags } from './store/orderedBags';
import { startTestMessages, type TestMessages } from './testing/messages';

let app: TestMessages;
let stop = (): void => undefined;
beforeEach(async () => {
  app = await startTestMessages();
});
afterEach(() => stop());

const reports = () => app.backend.received('Message.update').map(({ fields }) => fields);
const rowOf = (id: string) => app.backend.records.find('message', id)?.row;

it('tells the server what was read, and keeps that when an older row comes', async () => {
  const { id } = app.message('Two seats');
  await app.repository.markAsRead(id);
  await app.repository.markAsViewed(id);
  await app.repository.markAsViewed(id);
  await until(() => app.message('Two seats')._unsent.length === 0);
  expect(rowOf(id)).toMatchObject({
    when: { sent: expect.anything(), seen: expect.anything(), viewed: expect.anything() },
  });

  app.backend.records.put({ id, _model: 'message', when: { sent: '2026-01-01T00:00:00Z' }, preview: 'new' }, null);
  await app.sync();
  expect(app.message('Two seats')).toMatchObject({ preview: 'new', when: { viewed: expect.any(Date) } });
});

it('sends only the newest state, one after the other, and until the server has it', async () => {
  const { id } = app.message('Will you cup');
  const save = (step: number) => app.repository.saveStates(id, (states) => ({ ...states, step }));
  app.backend.faults.add({ call: 'Message.update', times: 1, fault: { kind: 'delay', ms: 50 } });
  for (const step of [1, 2, 3]) await save(step);
  await until(() => app.message('Will you cup')._unsent.length === 0);
  expect(reports().map(({ localStates }) => localStates)).toEqual([{ step: 1 }, { step: 3 }]);

  standIns.goOffline();
  for (const step of [4, 5]) await save(step);
  await until(() => queue.getPendingCount() === 1);
  standIns.goOnline();
  await until(() => app.message('Will you cup')._unsent.length === 0);
  expect(rowOf(id)).toMatchObject({ localStates: { step: 5 } });
  expect(reports()).toHaveLength(3);
});

it('leaves out the list of changes for a server that takes no field it doesn’t know', async () => {
  const { id } = app.message('Will you cup');
  const refusal = { kind: 'status', status: 422, code: 'request_validation_error' } as const;
  app.backend.faults.add({ call: 'Message.update', times: 1, fault: refusal });
  await app.repository.saveStates(id, () => ({ step: 1 }));
  await until(() => app.message('Will you cup')._unsent.length === 0);
  expect(reports().map((report) => '_delta' in report)).toEqual([true, false]);
  expect(rowOf(id)).toMatchObject({ localStates: { step: 1 } });
});

it('keeps what the server has yet to hear when its older row comes down', async () => {
  const { id } = app.message('Will you cup');
  app.backend.faults.add({ call: 'Message.update', fault: { kind: 'silence' } });
  await app.repository.saveStates(id, () => ({ step: 1 }));
  app.backend.records.put({ id, _model: 'message', preview: 'new', localStates: { step: 0 } }, null);
  await app.sync();
  expect(app.message('Will you cup')).toMatchObject({ preview: 'new', localStates: { step: 1 } });
});

it('tells what somebody knows better after what the message has to tell itself', async () => {
  const { id } = app.message('Two seats');
  const seen = new Date();
  await app.messages.updateRemote(id, { when: { seen }, localStates: { step: 9 } });
  await app.messages.updateRemote(id, { when: {} });
  expect(reports()).toEqual([{ id, when: { seen: seen.toISOString() }, localStates: { step: 9 } }]);
});

it('takes up after a restart what could not be told', async () => {
  const { id } = app.message('Two seats');
  standIns.goOffline();
  await app.repository.delete(id);
  await until(() => queue.getPendingCount() === 1);
  queue.clearAll();
  standIns.goOnline();
  expect(rowOf(id)?.deletedAt).toBeUndefined();
  await app.messages.initialize();
  expect(rowOf(id)).toMatchObject({ deletedAt: expect.any(String) });
  await app.sync();
  expect(await app.repository.findById(id)).toBeNull();
});

it('keeps to itself who has read what of the feed', async () => {
  await app.repository.markAsViewed(app.message('How a broth').id);
  await app.repository.markAsViewed(app.message('Two seats').id);
  await until(() => reports().length === 1);
  expect(app.message('How a broth')._unsent).toHaveLength(0);
});

it('counts as unread what the person finds on a card, and only from its time on', async () => {
  const before = (await app.repository.findUnreads()).map(({ subject }) => subject);
  expect(before).toContain('The Huila harvest is in');
  const { id, cardId } = app.message('The Huila');
  const ahead = new Date(Date.now() + 3_600_000).toISOString();
  app.backend.records.put({ id, _model: 'message', activeTime: ahead }, null);
  await app.sync();
  const after = await app.repository.findUnreads(cardId ?? '');
  expect(after.map(({ subject }) => subject)).toEqual(['Will you cup with us on Sunday?']);
});

it('asks a brand for a message, which comes with its pages', async () => {
  const { templateId, cardId = '' } = app.message('The Huila');
  const card = await app.database.objectForPrimaryKey<{ masterId: string }>('Card', cardId ?? '');
  const ready = new Set<string>();
  stop = bus.on(Events.MESSAGE_RESOURCES_READY, ({ messageId }) => ready.add(messageId));
  const [message, ...more] = await app.messages.requestMessage(card?.masterId ?? '', cardId ?? '', templateId);
  expect([message?.subject, more]).toEqual(['The Huila harvest is in', []]);
  await until(() => ready.has(message?.id ?? ''));
  expect(await app.messages.requestMessage(card?.masterId ?? '', cardId ?? '', 'nobody’s')).toEqual([]);
});

it('has a feed for the person’s country, by topic and relevance', async () => {
  const titles = (messages: readonly { subject: string }[]) => messages.map(({ subject }) => subject);
  const feed = titles(await app.repository.findDiscoverMessages({ sortBy: 'relevanceScore' }));
  expect(feed).toContain('Five walks for a wet weekend');
  expect(feed).not.toContain('The counter on the sixth street opens again');
  expect(titles(await app.repository.findDiscoverBySystemTag('for_you'))).toEqual([
    'How a broth takes eighteen hours',
    'Less, but every day',
    'What your cat means by that',
  ]);
  expect((await app.repository.getDiscoverSystemTagCounts()).get('for_you')).toBe(3);
});

it('empties the bag of a message whose order turns out to stand', async () => {
  const { id, cardId } = app.message('We kept you');
  stop = followOrderedBags(bus, app.repository);
  const order = (bagName: string) => bus.emit<string>(Events.CHECKOUT_COMPLETED, { cardId, bagName });
  await app.repository.saveStates(id, ({ bag }) => ({ seen: 1, bag: { ...(bag as object), items: [{ id: 'jam' }] } }));
  order('default');
  order(`message-${id}`);
  await until(() => !JSON.stringify(app.message('We kept you').localStates).includes('jam'));
  expect(app.message('We kept you').localStates).toMatchObject({ seen: 1, bag: { name: `message-${id}`, items: [] } });
});
