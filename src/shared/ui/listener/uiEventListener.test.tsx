import { act, fireEvent, screen } from '@testing-library/react-native';
import { ScrollView, Text } from 'react-native';
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import { standIns } from '@/platform/standIns';
import type { ModalRequests } from '@/shared/ui/modals/modalTypes';
import { type PickerContentProps, pickerModal } from '@/shared/ui/modals/pickerModal';
import { SheetPanel } from '@/shared/ui/modals/SheetPanel';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { cleanupUIEventListeners, initializeUIEventListeners } from './uiEventListener';

const GO = { object: 'card', action: 'open', data: { id: '1' } };

const actionService = { start: jest.fn() };
const publish = (event: string, data?: object) => act(async () => emitSystemEvent(event, data));
const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

beforeEach(async () => {
  await globalI18nManager.init();
  resetGlobalThrottle();
  initializeUIEventListeners();
  draw();
});
afterEach(() => {
  cleanupUIEventListeners();
  clearPartyServices();
  OverlayManager.clear();
  standIns.reset();
  jest.clearAllMocks();
});

it.each([
  {
    case: 'a pressed button',
    request: { title: 0, buttons: [{ text: 'Yes' }] },
    answer: (): void => standIns.pressAlertButton('Yes'),
    result: { buttonIndex: 0, buttonText: 'Yes', dismissed: false },
  },
  {
    case: 'its only OK',
    request: { title: 'Hi', buttons: null },
    answer: (): void => standIns.pressAlertButton('OK'),
    result: { dismissed: true },
  },
  {
    case: 'a tap beside it',
    request: { title: 'Hi' },
    answer: (): void => standIns.dismissAlert(),
    result: { dismissed: true },
  },
  { case: 'nothing to show', request: { title: {} }, answer: (): void => undefined, result: { dismissed: true } },
])('answers a dialog request once, after $case', async ({ request, answer, result }) => {
  const onResult = jest.fn();
  await publish(Events.UI_DIALOG_SHOW, { ...request, onResult });
  await act(async () => answer());
  expect(onResult.mock.calls).toEqual([[result]]);
});

it('shows more buttons than an alert has in a dialog of its own', async () => {
  const onResult = jest.fn();
  const buttons = ['1', '2', '3', '4'].map((text) => ({ text }));
  await publish(Events.UI_DIALOG_SHOW, { title: 'Which?', buttons, onResult });
  await press('4');
  expect(onResult.mock.calls).toEqual([[{ buttonIndex: 3, buttonText: '4', dismissed: false }]]);
  expect(standIns.shownAlerts).toEqual([]);
});

it.each([
  { button: { actions: [GO, GO], action: GO }, command: { data: {}, actions: [GO, GO] } },
  { button: { action: { ...GO, actions: [GO] } }, command: { ...GO, actions: [GO] } },
  { button: { action: GO }, command: GO },
])('starts the action of a button: $command', async ({ button, command }) => {
  const callbacks = { onPress: jest.fn(), onActionComplete: jest.fn() };
  const buttons = [{ text: 'Go', ...button, ...callbacks }];
  await publish(Events.UI_DIALOG_SHOW, { title: 'Go?', buttons });
  await act(async () => standIns.pressAlertButton('Go'));
  expect(callbacks.onActionComplete).not.toHaveBeenCalled();

  setPartyServices({ actionService } as unknown as PartyServices);
  await publish(Events.UI_DIALOG_SHOW, { title: 'Go?', buttons });
  await act(async () => standIns.pressAlertButton('Go'));
  expect(actionService.start.mock.calls).toEqual([[command]]);
  expect(callbacks.onActionComplete).toHaveBeenCalledTimes(1);
  expect(callbacks.onPress).not.toHaveBeenCalled();
});

it.each([
  { request: { modalType: 'unheard of' }, result: { granted: false, dismissed: true } },
  { request: { modalType: 'share' }, result: { granted: false, dismissed: true } },
  { request: { modalType: 'permission' }, result: { granted: false, dismissed: true } },
  { request: { modalType: 'constructor' }, result: { granted: false, dismissed: true } },
  { request: {}, result: { granted: false, dismissed: true } },
])('answers a modal request that nobody can show: $request', async ({ request, result }) => {
  const onResult = jest.fn();
  await publish(Events.UI_MODAL_SHOW, { ...request, onResult });
  expect(onResult.mock.calls).toEqual([[result]]);
});

it('asks for a text with whatever the request has', async () => {
  const onResult = jest.fn();
  const request = { modalType: 'input', message: 'Your name', placeholder: '', buttons: null, onResult };
  await publish(Events.UI_MODAL_SHOW, request);
  expect(screen.getByPlaceholderText('Your name')).toBeTruthy();
  await act(async () => void standIns.pressBack());
  expect(onResult.mock.calls).toEqual([[{ dismissed: true }]]);
});

it('answers options with their place in the list', async () => {
  const onResult = jest.fn();
  await publish(Events.UI_OPTIONS_DIALOG_SHOW, { options: null, onResult });
  expect(onResult).toHaveBeenLastCalledWith({ selectedIndex: null, dismissed: true });
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  await publish(Events.UI_OPTIONS_DIALOG_SHOW, { options: [{ title: 'A' }, { title: 'B' }], onResult });
  await press('B');
  await act(async () => void jest.advanceTimersByTime(1000));
  jest.useRealTimers();
  expect(onResult).toHaveBeenLastCalledWith({ selectedIndex: 1, dismissed: false });
});

it.each([
  [Events.UI_OPTIONS_DIALOG_SHOW, { options: [{ title: { a: 1 } }, { title: 5 }] }],
  [Events.UI_DIALOG_SHOW, { title: 'Hi', custom: true, buttons: [{ text: { a: 1 } }, { text: 5 }] }],
])('shows %s as far as its texts are some: %j', async (event, request) => {
  await publish(event, request);
  expect(screen.getByRole('button', { name: '5' })).toBeTruthy();
});

const WORDS = 'Your account is locked';
const Choice = ({ title, onCancel }: PickerContentProps) => (
  <SheetPanel title={String(title)} onClose={onCancel}>
    {null}
  </SheetPanel>
);

it.each([
  [Events.UI_DIALOG_SHOW, { title: WORDS }],
  [Events.UI_OPTIONS_DIALOG_SHOW, { title: WORDS, options: [{ title: 'Call us' }] }],
  [Events.UI_TOAST_SHOW, { message: WORDS }],
  [Events.UI_LOADING_SHOW, { message: WORDS }],
  [Events.UI_MODAL_SHOW, { modalType: 'input', title: WORDS }],
  [Events.UI_MODAL_SHOW, { modalType: 'picker', pickerType: 'slot', fieldProps: { title: WORDS } }],
])('says above the words of %s who speaks, where they can’t push it away: %j', async (event, request) => {
  initializeUIEventListeners({ picker: pickerModal(Choice) });
  await publish(event, { ...request, speaker: 'Café', onResult: jest.fn() });
  const [first] = screen.getAllByText(new RegExp(`^(Café|${WORDS})$`));
  expect(first).toHaveTextContent('Café');
  const around = [];
  for (let at = first?.parent; at; at = at.parent) around.push(at.type);
  expect(around).not.toContain(ScrollView);
});

it.each([
  [Events.UI_DIALOG_SHOW, { title: WORDS, speaker: 'Café' }],
  [Events.UI_DIALOG_SHOW, { title: WORDS, custom: true, isForOthers: true }],
  [Events.UI_OPTIONS_DIALOG_SHOW, { title: WORDS, options: [{ title: 'Call us' }], speaker: 'Café' }],
  [Events.UI_MODAL_SHOW, { modalType: 'input', title: WORDS, speaker: 'Café' }],
  [Events.UI_MODAL_SHOW, { modalType: 'picker', pickerType: 'slot', fieldProps: { title: WORDS }, speaker: 'Café' }],
])('leaves people time to go away from whoever asks for %s without end: %j', async (event, request) => {
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  initializeUIEventListeners({ picker: pickerModal(Choice) });
  const wait = (milliseconds: number) => act(async () => void jest.advanceTimersByTime(milliseconds));
  const onResult = jest.fn();
  const isShown = async (asked: object = request) => {
    await publish(event, { ...asked, onResult });
    const isThere = screen.queryByText(WORDS) !== null;
    if (isThere) await act(async () => void standIns.pressBack());
    await wait(500);
    expect(onResult.mock.calls.splice(0)).toEqual([[expect.objectContaining({ dismissed: true })]]);
    return isThere;
  };
  const row = [];
  for (let asked = 0; asked < 14; asked += 1) row.push(await isShown());
  expect(row).toEqual([...Array(10).fill(true), false, false, false, false]);
  // The server's time can set the phone's back.
  jest.setSystemTime(Date.now() - 86_400_000);
  expect(await isShown({ ...request, custom: true, speaker: undefined, isForOthers: undefined })).toBe(true);
  expect(await isShown()).toBe(true);
  jest.useRealTimers();
});

it('is brief where others speak, and for as long as it speaks itself', async () => {
  await publish(Events.UI_TOAST_SHOW, { message: `Hi${'\n'.repeat(99)}you`, duration: 600_000, speaker: 'Café' });
  expect(OverlayManager.getItems()).toMatchObject([{ props: { message: 'Hi you', duration: undefined } }]);
});

it('lets the person choose a store as soon as somebody can show them', async () => {
  const callbacks = { onSelect: jest.fn(), onCancel: jest.fn() };
  await publish(Events.WIDGET_STORE_SELECTOR_SHOW, { cardId: '1', ...callbacks });
  expect(callbacks.onCancel).toHaveBeenCalledTimes(1);

  const place = { id: 'harbour', name: 'Harbour' } as Place;
  const show = jest.fn(async ({ onResult }: ModalRequests['storeSelector']) => onResult?.({ place }));
  initializeUIEventListeners({ storeSelector: show });
  await publish(Events.WIDGET_STORE_SELECTOR_SHOW, { cardId: '1', masterId: 'm', ...callbacks });
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ cardId: '1', cardMasterId: 'm' }));
  expect(callbacks.onSelect).toHaveBeenCalledWith(place);

  const navigate = jest.fn();
  const stop = globalEventEmitter.on(Events.NAVIGATION_REQUESTED, navigate);
  await publish(Events.WIDGET_STORE_SELECTOR_SHOW, { cardId: '1' });
  stop();
  const map = { route: 'PlaceMap', params: { cardId: '1', placeId: 'harbour' } };
  expect(navigate).toHaveBeenCalledWith(expect.objectContaining(map));

  show.mockRejectedValueOnce(new Error('offline'));
  await publish(Events.WIDGET_STORE_SELECTOR_SHOW, { cardId: '1', ...callbacks });
  expect(callbacks.onCancel).toHaveBeenCalledTimes(2);
});

const Picker = ({ pickerType, min, onConfirm }: PickerContentProps) => (
  <Text accessibilityRole="button" onPress={() => onConfirm('10:30')}>{`${pickerType} ${min}`}</Text>
);

it('shows a picker of the area that brings them, and answers with the first choice', async () => {
  initializeUIEventListeners({ picker: pickerModal(Picker) });
  const onResult = jest.fn();
  const request = { modalType: 'picker', pickerType: 'timePicker', options: { min: 0 }, onResult };
  await publish(Events.UI_MODAL_SHOW, request);
  await press(`time ${new Date(0)}`);
  expect(onResult.mock.calls).toEqual([[{ data: '10:30', dismissed: false }]]);
});

it('does everything once, however often it was started, and nothing after its end', async () => {
  initializeUIEventListeners();
  await publish(Events.UI_HAPTIC_FEEDBACK);
  await publish(Events.UI_HAPTIC_FEEDBACK, { type: 'sound' });
  await publish(Events.UI_LOADING_SHOW, { message: 'Wait' });
  await publish(Events.UI_LOADING_HIDE);
  expect(standIns.playedHaptics).toEqual(['selection']);
  expect(OverlayManager.getItems()).toEqual([]);

  await publish(Events.UI_LOADING_SHOW, { message: 'Wait' });
  act(cleanupUIEventListeners);
  await publish(Events.UI_TOAST_SHOW, { message: 'late' });
  expect(OverlayManager.getItems()).toEqual([]);
});
