import { startTestAccount, type TestAccount } from '@/account/testing/testAccount';
import { App } from '@/core/errors/codes';
import { phoneRateLimiter } from '@/core/phone/attempts';
import { getPartyServices } from '@/core/services';
import { getText } from '@/core/util/objects';
import { getSyncEngine } from '@/remote/sync/models/models';
import { proveNumber, requestChange } from './changeMobile';
import { finishChange, followUnheardChange } from './unheardChange';

const NEW = '6591112222';
let app: TestAccount;
beforeEach(async () => {
  phoneRateLimiter.clearAll();
  app = await startTestAccount('mira');
});

const numbers = () => app.personService.getPerson()?.phoneList.map(({ fullNumber }) => fullNumber);
const codeFor = async (mobile: string) => {
  await requestChange(mobile, 'sms');
  return app.backend.codes.latestFor(mobile) ?? '';
};

it('moves the person and their cards, and leaves alone what the server has yet to hear', async () => {
  const { database, personService } = app;
  const code = await codeFor(NEW);
  database.write(() => Object.assign(personService.getPerson() ?? {}, { alias: 'Mi', _delta: ['alias', 'phoneList'] }));
  expect(await proveNumber(NEW, code)).toBeGreaterThan(0);
  expect(personService.getPerson()).toMatchObject({ alias: 'Mi', _delta: ['alias'] });
  expect(numbers()).toEqual([NEW]);
  const cards = (await app.cardRepository.find()).flatMap(({ formData }) => getText(formData, 'mobile') ?? []);
  expect(new Set(cards)).toEqual(new Set([NEW]));
});

it('asks once, and changes nothing on a wrong code', async () => {
  await codeFor(NEW);
  await expect(proveNumber(NEW, '00000')).rejects.toMatchObject({ code: App.ACCOUNT.ACCOUNT_VCODE_INVALID });
  expect(numbers()).toEqual(['6581234567']);
  app.backend.faults.add({ call: 'Accounts.changeMobile', fault: { kind: 'drop', when: 'after' } });
  await expect(requestChange(NEW, 'sms')).rejects.toThrow();
  expect(app.backend.received('Accounts.changeMobile')).toHaveLength(2);
});

it('counts as changed once the server has said so, whatever fails afterwards', async () => {
  const code = await codeFor(NEW);
  jest.spyOn(getPartyServices().cardService, 'getCards').mockRejectedValue(new Error('database closed'));
  expect(await proveNumber(NEW, code)).toBe(0);
  expect(numbers()).toEqual([NEW]);
});

it('has the cards follow another time when they could not at once', async () => {
  const code = await codeFor(NEW);
  jest.spyOn(getPartyServices().cardService, 'getCards').mockRejectedValueOnce(new Error('disk full'));
  expect(await proveNumber(NEW, code)).toBe(0);
  expect(await finishChange()).toBeGreaterThan(0);
});

describe('when the answer to a proof is lost', () => {
  const lose = (call: string) => app.backend.faults.add({ call, fault: { kind: 'drop', when: 'after' }, times: 1 });
  const numbersOnCards = async () =>
    new Set((await app.cardRepository.find()).flatMap(({ formData }) => getText(formData, 'mobile') ?? []));

  it('asks the server what became of the number', async () => {
    const code = await codeFor(NEW);
    lose('Accounts.verifyChangeMobile');
    expect(await proveNumber(NEW, code)).toBeGreaterThan(0);
    expect(numbers()).toEqual([NEW]);
    expect(await numbersOnCards()).toEqual(new Set([NEW]));
  });

  it.each([
    { what: 'the same code', again: (code: string) => proveNumber(NEW, code) },
    { what: 'a new one', again: async () => (await requestChange(NEW, 'sms')).cardCount },
    {
      what: 'nothing, and comes back another time',
      again: async () => {
        const end = followUnheardChange();
        await getSyncEngine().sync('Person');
        end();
        return finishChange();
      },
    },
  ])('finishes the change for whoever hears nothing at all, and tries $what', async ({ again }) => {
    const code = await codeFor(NEW);
    lose('Accounts.verifyChangeMobile');
    app.backend.faults.add({ call: 'Sync.sync', fault: { kind: 'status', status: 400 } });
    await expect(proveNumber(NEW, code)).rejects.toThrow();
    app.backend.faults.clear();
    expect(await again(code)).toBeGreaterThan(0);
    expect(numbers()).toEqual([NEW]);
    expect(await numbersOnCards()).toEqual(new Set([NEW]));
  });
});
