import { receptionStore } from '@/data/store/reception';
import { setAuthState } from '@/data/store/slices/auth';
import { executeReceptionToPartyHandoff } from './handOff';
import { startTestApp } from './testing/testApp';

it('hands over the sign-in, whatever else onboarding tells', async () => {
  const { signIn } = await startTestApp();
  await signIn('mira');
  receptionStore.dispatch(setAuthState({ personId: 'mira', error: 'too late' }));
  const handOff = await executeReceptionToPartyHandoff({ userId: 'u', journey: '' });
  expect(handOff).toMatchObject({ userId: 'u', phoneNumber: '', journey: '', hasStartupCard: false });
  expect(handOff.authState).toMatchObject({ isAuthenticated: true, onboarded: true });
  expect(receptionStore.getState().auth).toMatchObject({ personId: null, error: null });
});

it('refuses an onboarding that names nobody', async () => {
  await expect(executeReceptionToPartyHandoff({ userId: '' })).rejects.toThrow(
    'Reception handoff validation failed: Missing userId in reception context',
  );
});
