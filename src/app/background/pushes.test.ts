import type { AppEvent } from '@/data/records/device/appEvent';
import { personId } from '../../../tools/backend/world/people';
import { startTestApp } from '../testing/testApp';
import { recordPush } from './pushes';

it('notes a push only for who is signed in', async () => {
  const { database, signIn } = await startTestApp();
  const noted = () => database.objects<AppEvent>('AppEvent').filtered('object == "notify"').length;
  await recordPush({ id: 'late', body: 'For the last person', data: {} });
  expect(noted()).toBe(0);
  await signIn('mira');
  await recordPush({ id: 'later', data: { personId: personId('kenji') } });
  await recordPush({ id: 'own', data: {} });
  expect(noted()).toBe(1);
});
