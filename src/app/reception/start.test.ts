import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { getReceptionServices } from '@/core/services';
import { Lifetime } from '../services/lifetime';
import { startTestApp } from '../testing/testApp';
import { getCardRepository } from './bootstrap';
import { disposeReceptionServices } from './disposal';
import { startReception } from './start';

// They draw, which plain Node can't.
jest.mock('@/shared/ui/listener/uiEventListener', () => ({
  initializeUIEventListeners: jest.fn(),
  cleanupUIEventListeners: jest.fn(),
}));
jest.mock('../later', () => jest.requireActual('@/cards/records/cardRepository'));

afterEach(() => disposeReceptionServices());

it('reports a start that fails, and builds on what lives at the next try', async () => {
  await startTestApp();
  const [ready, failed] = [jest.fn(), jest.fn()];
  const releases = [
    globalEventEmitter.on('RECEPTION_SERVICES_READY', ready),
    globalEventEmitter.on(Events.SYSTEM_ERROR, failed),
  ];
  jest.spyOn(globalI18nManager, 'init').mockRejectedValueOnce(new Error('No texts'));

  await expect(startReception(new Lifetime())).rejects.toThrow('No texts');
  expect(failed).toHaveBeenCalledWith(
    expect.objectContaining({ error: 'No texts', bootstrapContext: 'RECEPTION_SERVICES_BOOTSTRAP_FAILED' }),
  );
  expect(ready).not.toHaveBeenCalled();
  const { remoteService } = getReceptionServices();

  await startReception(new Lifetime());
  expect(ready).toHaveBeenCalledTimes(1);
  expect(getReceptionServices().remoteService).toBe(remoteService);
  for (const release of releases) release();
});

it('lends the card repository while the mode lasts', async () => {
  await startTestApp();
  await expect(getCardRepository()).rejects.toThrow('CardRepository not configured. Call bootstrapReception first.');
  await startReception(new Lifetime());
  expect(await getCardRepository()).toBe(await getCardRepository());
  await disposeReceptionServices();
  await expect(getCardRepository()).rejects.toThrow('CardRepository not configured');
});
