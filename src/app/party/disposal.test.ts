import { ErrorHandler } from '@/core/errors/errorHandler';
import { hasPartyServices, type PartyServices } from '@/core/services';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { getSyncEngine } from '@/remote/sync/models/models';
import { registerPartyServices } from '../services/registry';
import { startTestApp } from '../testing/testApp';
import { disposePartyServices } from './disposal';

const register = (services: object, skipValidation = true) =>
  registerPartyServices(services as PartyServices, { skipValidation });

it('ends everything of the mode although parts of it fail, and then tells of the first failure', async () => {
  await startTestApp();
  const engine = getSyncEngine();
  const dispose = jest.fn();
  const failing = jest.fn().mockRejectedValue(new Error('a service'));
  register({ cardService: { dispose: failing }, offerService: { dispose }, placeService: {} });
  jest.spyOn(DeferredOperationsService, 'cleanup').mockImplementation(() => {
    throw new Error('the queue');
  });
  const clearAll = jest.spyOn(DeferredOperationsService, 'clearAll');
  const errors = jest.spyOn(ErrorHandler, 'dispose');
  await expect(disposePartyServices()).rejects.toThrow('the queue');
  for (const step of [failing, dispose, clearAll, errors]) expect(step).toHaveBeenCalledTimes(1);
  expect([hasPartyServices(), engine.disposed]).toEqual([false, true]);
});

it('refuses a mode that lacks a service, and names it', () => {
  expect(() => register({ eventEmitter: {}, cardService: null }, false)).toThrow(
    /^Missing required Party services: personRepository, .*cardRepository, cardService, /,
  );
  expect(hasPartyServices()).toBe(false);
});
