import { OrvikEventEmitter } from '@/core/events/bus';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { intentId } from '../../../tools/backend/world/commands';
import { personId } from '../../../tools/backend/world/people';
import { ActionRepositoryService } from '../stored/actionRepository';
import { fetchDefinition, fetchIntent, sendIntent } from './remoteActions';

let remote: TestRemote;
let repository: ActionRepositoryService;
beforeEach(async () => {
  remote = await startTestRemote();
  await remote.signIn(personId('mira'));
  const persons = { getPersonId: () => personId('mira') };
  repository = new ActionRepositoryService(remote.database, new OrvikEventEmitter(), persons);
});

it('keeps what is behind a code for as long as the server says', async () => {
  const id = intentId('hello');
  const before = Date.now();
  const action = await fetchIntent(repository, id, { id });
  expect(action).toMatchObject({ id, object: 'interact', action: 'dialog', data: { title: 'Hello' } });
  const kept = await repository.findById(id);
  expect(kept).toMatchObject({ object: 'interact', data: { title: 'Hello' } });
  const minutes = (Number(kept?.purgeTime) - before) / 60_000;
  expect(Math.round(minutes)).toBe(5);
});

it('takes an answer without a verb for a chain to be run', async () => {
  const action = await fetchIntent(repository, intentId('chain'));
  expect(action).toMatchObject({
    object: 'action',
    action: 'execute',
    actions: [{ action: 'toast' }, { action: 'dialog' }],
  });
});

it('keeps nothing of what it only looks at or hands on, or what is made of somebody’s data', async () => {
  expect(await fetchDefinition(intentId('hello'))).toMatchObject({ object: 'interact' });
  expect(await sendIntent(intentId('hello'), {})).toMatchObject({ object: 'interact', ttl: 5 });
  expect(await fetchIntent(repository, intentId('hello'), { seat: '4' })).toMatchObject({ object: 'interact' });
  expect(await repository.count()).toBe(0);
});

it.each(['disabled', 'unheard of'])('fails for a code that is %s', async (name) => {
  await expect(fetchIntent(repository, intentId(name))).rejects.toMatchObject({ code: expect.any(String) });
});
