/** With the real action service: what a page may do shows only in what comes of its requests. */

import type { Asker } from '@/actions/asker';
import { asWritten } from '@/actions/command/data';
import { done } from '@/actions/command/results';
import type { CommandHandler } from '@/actions/command/verb';
import { InteractActionCommand } from '@/actions/commands/interact/interactCommand';
import { ActionService } from '@/actions/service/actionService';
import { ActionRepositoryService } from '@/actions/stored/actionRepository';
import { commandsOf } from '@/actions/testing/commands';
import { openWallet, PERSON_ID, type TestWallet } from '@/actions/testing/wallet';
import { runPageCommand } from '@/applets/bridge/pageCommands';
import type { PageScope } from '@/applets/bridge/pageScope';
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import { ORVIK_ID } from '@/data/records/cards/cardMaster';
import { WidgetDataRepositoryService } from '@/data/repositories/widgetData';

let wallet: TestWallet;
let actionService: ActionService;
/** What left the phone. */
let sent: unknown[];
const discover = jest.fn<ReturnType<CommandHandler>, Parameters<CommandHandler>>();

beforeEach(async () => {
  discover.mockReset().mockReturnValue(done());
  wallet = await openWallet();
  sent = [];
  const { services, bus: eventEmitter, database } = wallet;
  const send: CommandHandler = (data) => {
    const { body } = asWritten(data);
    sent.push(body);
    return done({ body });
  };
  const widgetDataRepository = new WidgetDataRepositoryService(database, eventEmitter);
  actionService = new ActionService({
    eventEmitter,
    actionRepository: new ActionRepositoryService(database, eventEmitter, { getPersonId: () => PERSON_ID }),
    commands: {
      ...commandsOf({ 'remote.api': send, 'card.discover': discover }, services),
      interact: () => new InteractActionCommand(() => ({ ...services, widgetDataRepository })),
    },
    servicesOf: () => services,
  });
  for (const [id, merchantId] of [
    ['cafe', 'm1'],
    ['bakery', 'm1'],
    ['bank', 'm2'],
    [ORVIK_ID, ''],
  ]) {
    wallet.addMaster(id ?? '', { merchantId });
    wallet.addCard(`${id}-card`, id ?? '', { number: `${id}-number`, formData: { address: '1 Quay' } });
  }
});
afterEach(() => actionService.dispose());

const ask = (program: string, action: string, params: PlainObject, situation: PlainObject = {}, asker?: Asker) => {
  const context = { personId: PERSON_ID, cardId: `${program}-card`, cardMaster: { id: program }, ...situation };
  const { cardMasterService: cardMasterRepository } = wallet.services;
  const scope = {
    services: { actionService, cardMasterRepository },
    asker,
    context,
    widgetKey: 'order',
    widgetParam: {},
  };
  return runPageCommand({ id: '1', action, params }, scope as unknown as PageScope);
};

it('finds its card once', async () => {
  const find = jest.spyOn(wallet.services.cardRepository, 'findById');
  await ask('cafe', 'remote.api', { body: '{{card.number}} of {{cardMaster.name}}' });
  expect(sent).toEqual(['cafe-number of cafe']);
  expect(find).toHaveBeenCalledTimes(1);
});

it('is held to what whoever has opened it may do', async () => {
  await ask('cafe', 'card.discover', {}, {}, { open: 'code' });
  expect(discover).not.toHaveBeenCalled();
  await ask('cafe', 'card.discover', {});
  expect(discover).toHaveBeenCalledTimes(1);
});

it('speaks of where the person is, and shows nobody a placeholder', async () => {
  await ask(
    'cafe',
    'interact.toast',
    { message: 'Welcome to {{spot.name}}{{spot.table}}' },
    { spot: { name: 'Pier 4' } },
  );
  expect(wallet.heard(Events.UI_TOAST_SHOW)).toMatchObject([{ message: 'Welcome to Pier 4' }]);
});

it('leads on from a button on the card that the dialog was shown for', async () => {
  let pressed: Promise<unknown> | undefined;
  wallet.bus.on<string>(Events.UI_DIALOG_SHOW, (request: unknown) => {
    const { buttons, onResult } = request as { buttons: Array<{ actions: object[] }>; onResult(answer: object): void };
    onResult({ buttonIndex: 0 });
    pressed = actionService.execute({ actions: buttons[0]?.actions });
  });
  const actions = [
    { object: 'card', action: 'discover', data: {} },
    { actions: [{ object: 'card', action: 'discover', data: {} }] },
  ];
  await ask('cafe', 'interact.dialog', { message: 'Go?', buttons: [{ actions }] });
  await pressed;
  expect(discover.mock.calls.map(([, { context }]) => context.card?.id)).toEqual(['cafe-card', 'cafe-card']);
});

describe("of another brand's card", () => {
  const body = '{{card.number}}{{card.formData.address}}';

  it.each([
    { page: 'cafe', card: 'bakery', why: 'the merchant is the same', isRead: true },
    { page: ORVIK_ID, card: 'bank', why: "the page is the product's own", isRead: true },
    { page: 'cafe', card: 'bank', why: 'it is a stranger', isRead: false },
  ])('a page reads $isRead: $why', async ({ page, card, isRead }) => {
    const named = await ask(page, 'remote.api', { cardId: `${card}-card`, body });
    const needed = await ask(page, 'remote.api', { cardMasterIds: [card], body });
    const text = isRead ? `${card}-number1 Quay` : body;
    expect(sent).toEqual([text, text]);
    const data = isRead ? { body: text } : {};
    expect([named.data, needed.data]).toEqual([data, data]);
  });

  it('a page hears the same whether the person has it or not', async () => {
    wallet.addMaster('gym', { merchantId: 'gyms', discover: { enabled: true } });
    const [held, missing] = [
      await ask('cafe', 'remote.api', { cardMasterIds: ['bank'], cardRequired: true }),
      await ask('cafe', 'remote.api', { cardMasterIds: ['gym'], cardRequired: true }),
    ];
    expect(missing).toMatchObject({ success: true, data: {} });
    expect([held.success, held.data]).toEqual([missing.success, missing.data]);
  });

  it('it learns the id only, wherever an answer names the card', async () => {
    const [card, own] = ['bank-card', 'cafe-card'].map((id) =>
      wallet.database.objectForPrimaryKey('Card', id)?.toJSON(),
    );
    discover.mockReturnValue(done({ card, own, offers: [{ id: 'o1', cardId: 'bank-card', code: 'X' }] }));
    const { data } = await ask('cafe', 'card.discover', {});
    expect(data).toMatchObject({ card: { id: 'bank-card' }, own: { number: 'cafe-number' }, offers: [{ id: 'o1' }] });
    expect(JSON.stringify(data)).not.toMatch(/bank-number|"X"/);
  });

  it.each([{ cardMasterIds: ['bank'] }, { requires: { cardMasterIds: ['bank'] } }, { cardId: 'bank-card' }])(
    'it opens no sheet over it by %j, nor by a button that hides what it does',
    async (target) => {
      const data = { applet: {}, ...target };
      expect(await ask('cafe', 'interact.bottommodal', data)).toMatchObject({ error: { code: 'no_permission' } });

      wallet.bus.on<string>(Events.UI_DIALOG_SHOW, (request: unknown) => {
        const { buttons, onResult } = request as { buttons: Array<{ action: object }>; onResult(answer: object): void };
        onResult({ buttonIndex: 0 });
        pressed = actionService.execute(buttons[0]?.action ?? {});
      });
      let pressed: Promise<unknown> | undefined;
      const action = { object: 'interact', action: '{{spot.name}}', data, context: { asker: { page: 'bank' } } };
      await ask(
        'cafe',
        'interact.dialog',
        { message: 'Go?', buttons: [{ action }] },
        { spot: { name: 'bottommodal' } },
      );
      expect(await pressed).toMatchObject({ error: { code: 'no_permission' } });
      expect(wallet.heard(Events.UI_MODAL_SHOW)).toEqual([]);
    },
  );
});
