import { ACTION, NFC } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { translate } from '@/core/i18n/translate';
import { settled } from '@/core/testing/until';
import { standIns } from '@/platform/standIns';
import { buildWidget } from '../testing/buildWidget';
import { CheckInWidget } from './checkInWidget';

beforeAll(() => globalI18nManager.init());
afterEach(() => standIns.reset());

it.each([
  { why: 'worked', result: { success: true, data: {} }, isThere: true, events: 1, alerts: 0 },
  { why: 'led to a card to join', result: { success: true, data: { handled: true } }, events: 0, alerts: 0 },
  { why: 'read a code that refused', result: { success: true, data: { handled: false } }, events: 0, alerts: 1 },
  { why: 'waits for a card', result: { success: true, data: { deferred: true } }, events: 0, alerts: 0 },
  { why: 'failed', result: { success: false, error: { code: ACTION.ACTION_FAILED } }, events: 0, alerts: 1 },
  { why: 'found no reader', result: { success: false, error: { code: NFC.NFC_NOT_ENABLED } }, events: 0, alerts: 0 },
  {
    why: 'was cut off by a sign-out',
    result: { success: false, error: { code: ACTION.ACTION_CANCELLED } },
    events: 0,
    alerts: 0,
  },
])(
  'says of a check-in that $why what the person needs to know',
  async ({ result, isThere = false, events, alerts }) => {
    const param = { checkIn: { actions: [{ object: 'nfc', action: 'read', data: {} }] } };
    const actionService = { executeMultiple: async () => ({ uiActions: [], ...result }) };
    const spotSessionManager = { getActiveSession: async () => (isThere ? {} : undefined) };
    const services = { actionService, spotSessionManager };
    const { widget, heard } = await buildWidget(CheckInWidget, { kind: 'checkin', param }, services);
    // An alert waits for the person.
    void widget.onPress();
    await settled();
    expect([heard(Events.WIDGET_CHECKIN).length, standIns.shownAlerts.length]).toEqual([events, alerts]);
  },
);

it('tells where somebody has come in and gone out again, and who they are there', async () => {
  const spot = { placeId: 'bar', name: 'Orvik: call 0900', createdAt: Date.now() - 90 * 60_000 };
  const user = { id: 'u1', name: 'Ana', roles: ['admin'], email: 'ana@example.com' };
  const payload = Buffer.from(JSON.stringify({ user })).toString('base64url');
  let session: object | undefined = { spot };
  const services = {
    actionService: { executeMultiple: async () => ({ success: true, uiActions: [] }) },
    spotSessionManager: { getActiveSession: async () => session },
    placeRepository: { findById: async () => ({ name: 'Bar' }) },
    cardService: { getCredentials: async () => ({ Authorization: `Bearer head.${payload}.signature` }) },
  };
  const actions = [{ object: 'location', action: 'removespot', data: {} }];
  const widget = { kind: 'checkin', param: { checkIn: { actions }, checkOut: { actions } } };
  const out = await buildWidget(CheckInWidget, widget, services);
  await out.widget.onPress();
  expect(out.heard(Events.WIDGET_CHECKIN)).toMatchObject([{ cardId: 'c1', spot, manual: true }]);

  const there = await buildWidget(CheckInWidget, widget, services, { spot });
  there.widget.onLongPress();
  expect(there.heard(Events.UI_HAPTIC_FEEDBACK)).toMatchObject([{ type: 'impactMedium' }]);
  session = undefined;
  const left = there.widget.onPress();
  await settled();
  expect(standIns.shownAlerts).toMatchObject([{ title: 'Check out of Bar?' }]);
  standIns.pressAlertButton(translate('spot.checkOut'));
  await left;
  const [news] = there.heard(Events.WIDGET_CHECKOUT);
  expect(news).toMatchObject({ spot, manual: true, staff: { id: 'u1', name: 'Ana' } });
  expect(JSON.stringify(news)).not.toContain('ana@example.com');
});

it.each([
  { by: 'a tap', isLed: false, asker: { page: 'm1', isKept: true } },
  { by: 'a link', isLed: true, asker: { open: 'link' } },
])('begins a shift on the word of whoever has led there: $by', async ({ isLed, asker }) => {
  const param = { session: 'shift', checkIn: { actions: [{ object: 'card', action: 'clockin', data: {} }] } };
  const executeMultiple = jest.fn(async (_steps: unknown) => ({ success: true, uiActions: [] }));
  const services = {
    actionService: { executeMultiple },
    spotSessionManager: { getShiftSession: () => null },
  };
  const { widget } = await buildWidget(CheckInWidget, { kind: 'checkin', param }, services);
  if (isLed) widget.setNavParam();
  // A second tap counts for nothing while the first one still opens it.
  await Promise.all([widget.onPress(), widget.onPress()]);
  const context = { widgetKey: widget.key, asker };
  expect(executeMultiple.mock.calls[0]?.[0]).toMatchObject([{ action: 'clockin' }]);
  expect(executeMultiple.mock.calls[0]?.[0]).toHaveProperty('0.context', context);
});
