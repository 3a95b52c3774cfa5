import { act, screen } from '@testing-library/react-native';
import { givenCard } from '@/cards/testing/records';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { type Sharing, SharingModel } from '@/data/records/person/sharing';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { draw } from '@/shared/ui/testing/draw';
import { SharingHistory } from './SharingHistory';

const ago = (hours: number): Date => new Date(Date.now() - hours * 3_600_000);
const share = (name: string, when: object) => ({
  ...{ id: name, sourceType: 'card', sourceId: 'c1', mode: 'invite', createdAt: ago(50) },
  ...{ recipient: { name, mobile: '' }, when },
});

afterEach(clearPartyServices);

it('lists who has it, each with the time of their answer, and what is taken back while one looks', async () => {
  await globalI18nManager.init();
  setPartyServices({} as PartyServices);
  const database = await openTestDatabase();
  const sharings = [share('Emil', { cancelled: ago(1) }), share('Noor', { declined: ago(2) }), share('Kenji', {})];
  givenCard(database, { id: 'c1', sharings });
  const given = { onAnswer: jest.fn(), onClose: jest.fn(), setFooter: jest.fn(), safeAreaBottomInset: 0 };
  draw(<SharingHistory thing={{ type: 'card', id: 'c1' }} {...given} />, { database });
  expect(screen.queryByText('Emil')).toBeNull();
  expect([screen.getByText(/Declined · 2 hours ago/), screen.getByText(/Sent · 2 days ago/)]).toHaveLength(2);

  const kenji = database.objectForPrimaryKey<Sharing>('Sharing', 'Kenji');
  await act(async () => {
    if (kenji) database.write(() => SharingModel.mark(kenji, { when: { cancelled: new Date() } }));
  });
  expect([screen.getByText('Kenji'), screen.getByText(/Taken back · a few seconds ago/)]).toHaveLength(2);
});
