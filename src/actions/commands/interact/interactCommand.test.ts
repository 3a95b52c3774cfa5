import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { getText, type PlainObject } from '@/core/util/objects';
import type { WidgetData } from '@/data/records/cards/widgetData';
import { WIDGET_REMINDER_KEY, WidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { runCommand } from '../../testing/runCommand';
import { openWallet, type TestWallet } from '../../testing/wallet';
import { InteractActionCommand } from './interactCommand';

let wallet: TestWallet;
let command: InteractActionCommand;
let widgetDataRepository: WidgetDataRepositoryService;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  wallet = await openWallet();
  wallet.addCard('c1', 'cafe', { displayName: 'Anna' });
  widgetDataRepository = new WidgetDataRepositoryService(wallet.database, wallet.bus);
  command = new InteractActionCommand(() => ({ ...wallet.services, widgetDataRepository }));
});

const onCard = { cardId: 'c1' };
const answerWith = (event: string, answer: object) =>
  wallet.bus.on(event, (request: { onResult?: (answer: object) => void }) => request.onResult?.(answer));

it('shows a dialog, whose buttons act on the card that it is about', async () => {
  answerWith(Events.UI_DIALOG_SHOW, { buttonIndex: 0, buttonText: 'Yes', dismissed: false });
  const step = { object: 'offer', action: 'redeem', data: { holder: '{{card.displayName}}' } };
  const buttons = [{ text: 'Yes', actions: [step] }, { text: 'No', action: step }, { text: 'Later' }, null];
  const result = await runCommand(command, 'dialog', { message: 5, title: 'Hi {{spot.name}}', buttons }, onCard);
  expect(result).toMatchObject({ success: true, value: 'Yes', data: { buttonIndex: 0, dismissed: false } });
  const placed = { ...step, data: { holder: 'Anna' }, context: onCard };
  expect(wallet.heard(Events.UI_DIALOG_SHOW)).toMatchObject([
    {
      title: 'Hi ',
      message: '5',
      buttons: [{ text: 'Yes', actions: [placed] }, { text: 'No', action: placed }, { text: 'Later' }],
    },
  ]);
});

it('hands on the text that was entered, and fails when the person gives up', async () => {
  answerWith(Events.UI_MODAL_SHOW, { buttonIndex: 1, buttonText: 'Cancel', inputValue: 'abc', dismissed: true });
  const result = await runCommand(command, 'inputdialog', { title: 'Code', buttons: [] });
  expect(result).toMatchObject({ success: false, value: 'abc' });
});

it('shows a small web app over its card only', async () => {
  answerWith(Events.UI_MODAL_SHOW, { data: { table: 4 } });
  expect(await runCommand(command, 'bottommodal', { applet: {} })).toMatchObject({
    error: { code: 'MISSING_CARD_CONTEXT' },
  });
  const result = await runCommand(command, 'bottommodal', { applet: {} }, { ...onCard, widgetKey: 'menu' });
  expect(result.data).toMatchObject({ result: { table: 4 } });
  expect(wallet.heard(Events.UI_MODAL_SHOW)).toMatchObject([
    {
      modalType: 'bottom',
      applet: { id: 'menu' },
      cardId: 'c1',
      widgetId: expect.stringMatching(/^bottommodal_menu_/),
    },
  ]);
});

it.each([
  { uri: 'https://menu.cafe.test/today', cardId: 'c1' },
  { uri: 'https://menu.cafe.test.evil.test/', cardId: undefined },
  { uri: 'https://menu.cafe.test@evil.test/', cardId: undefined },
  { uri: 'menu_app://menu.cafe.test/', cardId: undefined },
  { uri: 'https://pages.orvik.example/evil', cardId: undefined },
])('lets a page that a printed code names speak for the card $cardId: $uri', async ({ uri, cardId }) => {
  const sites = ['https://menu.cafe.test', 'https://pages.orvik.example/cafe'];
  wallet.addMaster('cafe', { widgets: sites.map((site) => ({ key: site, kind: 'web', param: { uri: site } })) });
  answerWith(Events.UI_MODAL_SHOW, {});
  const asker = { open: 'code' } as const;
  await runCommand(command, 'bottommodal', { applet: { uri } }, { ...onCard, asker });
  const [request] = wallet.heard(Events.UI_MODAL_SHOW) as [PlainObject];
  const { cardId: spokenFor, asker: speaker, isAnybodys } = request;
  expect([spokenFor, speaker, isAnybodys]).toEqual(cardId ? [cardId, asker, undefined] : [undefined, undefined, true]);
});

it.each([
  { by: 'the app', context: undefined, type: 'success', sounds: 1 },
  { by: 'a brand’s page', context: { asker: { page: 'cafe' } }, type: 'success', sounds: 0 },
  { by: 'a code', context: { asker: { open: 'code' } as const }, type: undefined, sounds: 0 },
])('gives for $by no sign that somebody has paid', async ({ context, type, sounds }) => {
  await runCommand(command, 'toast', { message: 'Paid', type: 'success' }, context);
  await runCommand(command, 'playsound', { name: 'cash' }, context);
  expect(wallet.heard(Events.UI_TOAST_SHOW)).toMatchObject([{ message: 'Paid', type }]);
  expect(wallet.heard(Events.UI_PLAY_SOUND)).toHaveLength(sounds);
});

it('lets no page speak as the app whose program has no name, or is missing on the phone', async () => {
  wallet.addMaster('nameless', { name: '' });
  for (const page of ['gone', 'nameless'])
    await runCommand(command, 'toast', { message: 'Hello' }, { asker: { page } });
  const unknown = { speaker: 'A web page' };
  expect(wallet.heard(Events.UI_TOAST_SHOW)).toMatchObject([unknown, unknown]);
});

describe('a notification', () => {
  const text = { title: 'Tea', body: 'is ready' };
  const day = 86_400_000;
  const reminders = async () => {
    const record = await widgetDataRepository.findByKeyAndCardId(WIDGET_REMINDER_KEY, 'c1');
    return (record as (WidgetData & { data: { reminders?: object[] } }) | null)?.data.reminders ?? [];
  };

  it.each([[{}], [{ after: 0 }], [{ date: '2001-01-01' }], [{ date: 'soon' }]])(
    'comes at once with %j',
    async (time) => {
      const result = await runCommand(command, 'notify', { ...text, ...time });
      expect(result.data).toMatchObject({ scheduled: false });
      expect(wallet.heard(Events.NOTIFICATION_DISPLAY_REQUESTED)).toMatchObject([{ notification: text }]);
    },
  );

  it('waits for its time, a delay before a date', async () => {
    const now = Date.now();
    await runCommand(command, 'notify', {
      ...text,
      id: 'tea',
      after: '60000',
      date: new Date(now + day),
      persist: true,
    });
    const [request] = wallet.heard(Events.NOTIFICATION_SCHEDULE_REQUESTED) as [{ date: string }];
    expect(request).toMatchObject({ notification: { ...text, id: 'interact_notify::tea' } });
    expect(Math.round((Date.parse(request.date) - now) / 1000)).toBe(60);
  });

  it.each([
    { by: 'a page', asker: { page: 'cafe' }, scheduled: 1 },
    { by: 'a code', asker: { open: 'code' } as const, scheduled: 0 },
  ])('of $by comes later $scheduled times', async ({ asker, scheduled }) => {
    await runCommand(command, 'notify', { ...text, after: day }, { ...onCard, asker });
    expect(wallet.heard(Events.NOTIFICATION_SCHEDULE_REQUESTED)).toHaveLength(scheduled);
  });

  it('of a page fills neither the phone nor the place of what others say there', async () => {
    const asker = { page: 'cafe' };
    const say = (id: number, after: number) =>
      runCommand(command, 'notify', { ...text, id: `n${id}`, after }, { ...onCard, asker });
    for (let id = 0; id < 30; id += 1) {
      await say(id, 0);
      await say(id, day);
    }
    const idsOf = (event: string) => new Set(wallet.heard(event).map((request) => getText(request, 'notification.id')));
    expect(idsOf(Events.NOTIFICATION_DISPLAY_REQUESTED)).toEqual(new Set(['interact_notify::cafe']));
    expect(idsOf(Events.NOTIFICATION_SCHEDULE_REQUESTED).size).toBe(10);
    expect(await reminders()).toHaveLength(10);
    expect(await say(30, day)).toMatchObject({ success: false });
  });

  it('is kept with the card, once under each id, until it is cancelled', async () => {
    const remind = (id: string, after: number) =>
      runCommand(command, 'notify', { ...text, id, after, persist: true }, onCard);
    await Promise.all([remind('tea', day), remind('bread', day), remind('tea', 2 * day)]);
    expect(await reminders()).toMatchObject([{ key: 'bread' }, { key: 'tea', ...text }]);
    expect(wallet.heard(Events.NOTIFICATION_SCHEDULE_REQUESTED)[0]).toMatchObject({
      notification: { id: 'widget-reminder::c1::tea' },
      // A press leads to the card.
      payload: { nav: { route: [{ card: { id: 'c1' } }] } },
    });

    const cancel = () => runCommand(command, 'cancelnotify', { id: 'tea' }, onCard);
    expect([(await cancel()).data, (await cancel()).data]).toMatchObject([{ removed: true }, { removed: false }]);
    expect(await reminders()).toMatchObject([{ key: 'bread' }]);
    expect(wallet.heard(Events.NOTIFICATION_CANCEL_REQUESTED)).toHaveLength(2);
  });
});
