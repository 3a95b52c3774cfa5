import { ACTION, NFC } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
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
