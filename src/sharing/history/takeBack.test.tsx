import { globalEventEmitter as bus } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { SharingRepositoryService } from '../records/sharingRepository';
import { SharingService } from '../sharingService';
import { askToTakeBack } from './takeBack';

afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

it.each([
  { who: 'whoever signs out meanwhile', isLeaving: true, told: [] },
  { who: 'whoever stays', isLeaving: false, told: [{ title: expect.stringMatching(/taken back/) }] },
])('tells $who $told.length times that a share can not be taken back', async ({ isLeaving, told }) => {
  await globalI18nManager.init();
  await NetworkMonitor.initialize();
  let fail = (_: Error): void => undefined;
  const call = jest.fn(() => new Promise((_, reject) => (fail = reject)));
  const none = { findById: async () => null };
  const sharingRepository = new SharingRepositoryService(await openTestDatabase(), bus);
  const sharingService = new SharingService({
    ...{ cardRepository: none, cardMasterRepository: none, offerRepository: none, eventEmitter: bus },
    sharingRepository,
    personService: { getPerson: () => null },
    remoteService: { call },
  } as never);
  setPartyServices({ sharingService } as PartyServices);
  const invitation = { sourceType: 'card', sourceId: 'c1', mode: 'invite', recipient: { mobile: '+4915123456789' } };
  const asked = askToTakeBack(await sharingRepository.create(invitation));
  await until(() => standIns.shownAlerts.length > 0);
  standIns.pressAlertButton('Take back');
  await until(() => call.mock.calls.length > 0);
  if (isLeaving) sharingService.dispose();
  fail(new Error('gone'));
  await Promise.race([asked, until(() => standIns.shownAlerts.length > 0)]);
  expect(standIns.shownAlerts).toMatchObject(told);
});
