import { act, fireEvent, screen } from '@testing-library/react-native';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { links } from '@/platform/links';
import { standIns } from '@/platform/standIns';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw, startShowing } from '@/shared/ui/testing/draw';
import { showAlertDialog } from './alertDialog';
import { InputDialog } from './InputDialog';
import { NetworkRequiredDialog } from './NetworkRequiredDialog';
import { UpdateRequiredDialog } from './UpdateRequiredDialog';

const BUTTONS = [{ text: 'Cancel', style: 'cancel' }, { text: 'Save' }];

const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

beforeEach(async () => {
  await globalI18nManager.init();
  resetGlobalThrottle();
  draw();
});
afterEach(() => standIns.reset());

it.each([
  {
    button: 'Save',
    submit: () => press('Save'),
    result: { buttonIndex: 1, buttonText: 'Save', inputValue: 'office', dismissed: false },
  },
  {
    button: 'Cancel',
    submit: () => press('Cancel'),
    result: { buttonIndex: 0, buttonText: 'Cancel', inputValue: 'office', dismissed: true },
  },
  {
    button: 'the keyboard',
    submit: () => act(async () => void fireEvent(screen.getByPlaceholderText('Name'), 'submitEditing')),
    result: { buttonIndex: 1, buttonText: 'Save', inputValue: 'office', dismissed: false },
  },
  { button: 'the way back', submit: () => act(async () => void standIns.pressBack()), result: { dismissed: true } },
])('answers a text entry ended by $button', async ({ submit, result }) => {
  const properties = { minLength: 3 };
  const { answer } = await startShowing(() => InputDialog.show({ placeholder: 'Name', buttons: BUTTONS, properties }));
  fireEvent.changeText(screen.getByPlaceholderText('Name'), 'office');
  await submit();
  expect(await answer).toEqual(result);
});

describe('an alert in a browser', () => {
  const KEEP = { text: 'Keep', style: 'cancel' } as const;
  const DELETE = { text: 'Delete', style: 'destructive' } as const;
  const back = () => act(async () => void standIns.pressBack());

  it.each([
    { way: 'a button', buttons: [KEEP, DELETE], close: () => press('Delete'), answer: 'Delete' },
    { way: 'the way back, which changes nothing', buttons: [DELETE, KEEP], close: back, answer: 'Keep' },
    { way: 'the way back from its only button', buttons: [{ text: 'OK' }], close: back, answer: 'OK' },
    { way: 'the way back, where it may be left', buttons: [DELETE], cancelable: true, close: back, answer: 'none' },
  ])('is answered by $way', async ({ buttons, cancelable = false, close, answer }) => {
    const told = jest.fn();
    const answering = buttons.map((button) => ({ ...button, onPress: () => told(button.text) }));
    const onDismiss = () => told('none');
    await act(async () =>
      showAlertDialog({ title: 'Delete?', message: '', buttons: answering, cancelable, onDismiss }),
    );
    await close();
    expect(told.mock.calls).toEqual([[answer]]);
    expect(screen.queryByText('Delete?')).toBeNull();
  });

  it('waits for an answer where no button means "no"', async () => {
    const buttons = [{ text: 'Scan' }, { text: 'Save anyway' }];
    await act(async () => showAlertDialog({ title: 'Add the barcode?', message: '', buttons, cancelable: false }));
    await back();
    expect(screen.getByText('Add the barcode?')).toBeTruthy();
  });
});

it('takes no text that is too short', async () => {
  const answered = jest.fn();
  const properties = { minLength: 3 };
  await startShowing(() => InputDialog.show({ placeholder: 'Name', buttons: BUTTONS, properties }).then(answered));
  fireEvent.changeText(screen.getByPlaceholderText('Name'), 'of');
  await act(async () => void fireEvent(screen.getByPlaceholderText('Name'), 'submitEditing'));
  expect(screen.getByRole('button', { name: 'Save' }).props.accessibilityState.disabled).toBe(true);
  expect(answered).not.toHaveBeenCalled();
});

it.each([true, false])('leads to the system’s settings where there are some: %s', async (hasSystemSettings) => {
  const played = jest.replaceProperty(links, 'hasSystemSettings', hasSystemSettings);
  const { answer } = await startShowing(NetworkRequiredDialog.show);
  expect(screen.queryAllByRole('button', { name: 'Settings' })).toHaveLength(hasSystemSettings ? 1 : 0);
  await press('OK');
  await answer;
  played.restore();
});

it('needs no answer once the network is back', async () => {
  const { answer } = await startShowing(NetworkRequiredDialog.show);
  expect(screen.getByText('Internet connection needed')).toBeTruthy();
  await act(async () => emitSystemEvent(Events.NETWORK_ONLINE));
  await answer;
  expect(screen.queryByText('Internet connection needed')).toBeNull();
});

it('leads to the store, and to its page on the web where there is none', async () => {
  standIns.installScheme('market:');
  const { answer } = await startShowing(() => UpdateRequiredDialog.show({ minVersion: '7.0.0' }));
  await press('Update');
  await answer;
  expect(standIns.openedLinks).toEqual(['market://details?id=me.orvik']);

  standIns.reset();
  resetGlobalThrottle();
  const again = await startShowing(() => UpdateRequiredDialog.show({ minVersion: '7.0.0' }));
  await press('Update');
  await again.answer;
  expect(standIns.openedLinks).toEqual([expect.stringMatching(/^https:.*id=me\.orvik$/)]);
});
