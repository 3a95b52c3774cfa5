import { startTestRemote } from '@/remote/testing/testRemote';
import { personId } from '../../tools/backend/world/people';
import { accountOperations } from './operations';

it.each([
  { fault: { kind: 'drop', when: 'after' }, what: 'the answer is lost', isGone: true },
  { fault: { kind: 'drop', when: 'before' }, what: 'the question is lost', isGone: false },
  { fault: { kind: 'status', status: 403 }, what: 'the server refuses', isGone: false },
] as const)('knows whether the account is gone when $what', async ({ fault, isGone }) => {
  const { backend, signIn } = await startTestRemote();
  await signIn(personId('sora'));
  backend.faults.add({ call: 'Accounts.delete', times: 1, fault });
  const ended = await accountOperations.deleteAccount().then(
    () => true,
    () => false,
  );
  const person = backend.records.find('person', personId('sora'))?.row;
  expect([ended, Boolean(person?.deletedAt)]).toEqual([isGone, isGone]);
});
