import { act, fireEvent, screen } from '@testing-library/react-native';
import { nestedActions, runCommand } from '@/actions/testing/runCommand';
import { openWallet } from '@/actions/testing/wallet';
import type { ActionContext, CommandResult } from '@/actions/types';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { nfc } from '@/platform/nfc';
import { PlayedTag } from '@/platform/nfc/playedTag';
import { linkRecord, readRecord, textRecord } from '@/platform/nfc/records';
import { standIns } from '@/platform/standIns';
import { MOVEMENT_MS } from '@/shared/ui/modals/testing/bottomSheet';
import { draw } from '@/shared/ui/testing/draw';
import { NfcActionCommand } from './nfcCommand';
import { readNfcTag } from './readNfcTag';

const OWN = 'https://code.orvik.example/t12?q=x';
const decoded = { id: 't12', encoded: true, payload: { object: 'order', data: { table: 12 } }, params: {} };
const decode = jest.fn();
let command: NfcActionCommand;

beforeEach(async () => {
  await globalI18nManager.init();
  decode.mockReset().mockResolvedValue(decoded);
  const services = { ...(await openWallet()).services, orvikCodeService: { decode } };
  command = new NfcActionCommand(() => services);
  setPartyServices(services as unknown as PartyServices);
  draw();
});
afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

/** Sheets move by timers of their own. */
const rest = (ms: number) => act(() => new Promise<void>((resolve) => setTimeout(resolve, ms)));

async function begin<Answer>(work: () => Promise<Answer>): Promise<{ readonly answer: Promise<Answer> }> {
  const begun = await act(async () => ({ answer: work() }));
  await rest(2 * MOVEMENT_MS);
  return begun;
}

/** A sheet that tells of a failure is closed by the person. */
async function hold(
  tag: Parameters<typeof standIns.presentTag>[0],
  action: string,
  data: PlainObject = {},
  context?: ActionContext,
) {
  const { answer } = await act(async () => ({ answer: runCommand(command, action, data, context) }));
  await act(() => until(() => standIns.presentTag(tag)));
  let isAnswered = false;
  void answer.finally(() => {
    isAnswered = true;
  });
  await until(async () => {
    await rest(50);
    const [close] = screen.queryAllByRole('button', { name: 'Close' });
    if (!close || isAnswered) return isAnswered;
    fireEvent.press(close);
    await rest(2 * MOVEMENT_MS);
    return true;
  });
  return answer;
}
const short = ({ success, value, data, error }: CommandResult) => ({ success, value, data, code: error?.code });

it.each([
  { tag: 'hello', options: {}, value: 'hello' },
  { tag: OWN, options: {}, value: OWN },
  { tag: OWN, options: { decode: true }, value: decoded.payload },
  { tag: 'hello', options: { decode: true }, value: 'hello' },
  { tag: { records: [] }, options: {}, value: '' },
])('reads $tag with $options', async ({ tag, options, value }) => {
  expect(short(await hold(tag, 'read', { options }))).toMatchObject({ success: true, value });
});

it('gives the data of a code alone, and nothing else where they are needed', async () => {
  const options = { decode: true, content: true, requireDecodedContent: true };
  expect(short(await hold(OWN, 'read', { options })).data).toEqual({ data: { table: 12 } });
  expect(short(await hold('hello', 'read', { options }))).toMatchObject({
    success: false,
    code: 'nfc_read_failed',
    data: { reason: 'decoded_content_required' },
  });
});

it('leaves the waiting to a phone that has a sheet of its own for it, and shows only what failed', async () => {
  const said = jest.fn();
  const systemSheet = jest.replaceProperty(nfc, 'systemSheet', said);
  try {
    const { answer } = await begin(() =>
      runCommand(command, 'read', { options: { description: 'Hold it to the door.' } }, { asker: { page: 'gone' } }),
    );
    expect(screen.queryByText('Ready to scan')).toBeNull();
    standIns.presentTag('hello');
    expect(short(await act(() => answer))).toMatchObject({ success: true, value: 'hello' });
    expect(said.mock.calls).toEqual([['A web page: Hold it to the door.'], ['Done']]);

    expect(
      short(await hold('hello', 'read', { options: { decode: true, content: true, requireDecodedContent: true } })),
    ).toMatchObject({ success: false, code: 'nfc_read_failed' });
  } finally {
    systemSheet.restore();
  }
});

it.each([
  { way: 'the button', close: async () => fireEvent.press(screen.getByRole('button', { name: 'Cancel' })) },
  { way: 'the way back', close: async () => void standIns.pressBack() },
])('ends with the sheet, closed by $way', async ({ close }) => {
  const { answer } = await begin(() => runCommand(command, 'read'));
  await act(close);
  await rest(2 * MOVEMENT_MS);
  expect(short(await answer)).toMatchObject({ code: 'CANCELLED', data: { cancelled: true } });
  expect(standIns.presentTag('late')).toBe(false);
});

it('ends also while the server is asked what the tag says', async () => {
  decode.mockReturnValue(new Promise(() => undefined));
  const { answer } = await begin(() => readNfcTag('door'));
  await act(async () => standIns.presentTag(OWN));
  await act(() => until(() => decode.mock.calls.length > 0));
  await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Cancel' })));
  await rest(2 * MOVEMENT_MS);
  expect(await answer).toEqual({ cancelled: true, hasGoneBack: false });
});

it('closes the sheet of a run that another one ends', async () => {
  const first = await begin(() => readNfcTag('one'));
  const second = await begin(() => readNfcTag('two'));
  expect(await first.answer).toEqual({ cancelled: true, hasGoneBack: false });
  await rest(2 * MOVEMENT_MS);
  expect(screen.getAllByText('Ready to scan')).toHaveLength(1);
  await act(async () => standIns.presentTag(OWN));
  expect(await act(() => second.answer)).toMatchObject({
    payload: decoded.payload,
    rawTag: { records: [{ payload: OWN }] },
  });
});

describe('without NFC', () => {
  it('leads to the settings where it is only switched off', async () => {
    standIns.setNfc({ isEnabled: false });
    const answer = runCommand(command, 'read');
    await until(() => standIns.shownAlerts.length > 0);
    standIns.pressAlertButton('Open Settings');
    expect(short(await answer)).toMatchObject({ code: 'CANCELLED' });
    expect(standIns.openedLinks).toEqual(['intent:android.settings.NFC_SETTINGS']);
    await expect(readNfcTag('door')).rejects.toMatchObject({ code: 'nfc_not_enabled' });
  });

  it.each([
    { chosen: 'Table 12', result: { success: true, value: 'Table 12' } },
    { chosen: { choice: null }, result: { success: false, code: 'CANCELLED' } },
    {
      chosen: { selectedIndex: 0, selectedOption: { title: 'By the window', value: 't12' }, dismissed: false },
      result: { success: true, value: 't12' },
    },
    { chosen: { selectedIndex: null, dismissed: true }, result: { success: false, code: 'CANCELLED' } },
  ])('goes another way: $chosen', async ({ chosen, result }) => {
    standIns.setNfc({ isSupported: false });
    nestedActions.executeMultiple.mockResolvedValue({ success: true, data: chosen, uiActions: [] });
    const fallback = [{ object: 'interact', action: 'dialog', data: {} }];
    expect(short(await runCommand(command, 'read', { options: { fallback } }))).toMatchObject(result);
    expect(short(await runCommand(command, 'write', { value: 'x' })).code).toBe('nfc_not_supported');
  });
});

it.each([
  { value: 'https://www.morrowbean.example/menu', type: undefined, recordType: 'uri' },
  { value: 'Tisch 12 · 圆桌', type: undefined, recordType: 'text' },
  { value: 'https://morrowbean.example', type: 'text', recordType: 'text' },
])('writes $value as $recordType', async ({ value, type, recordType }) => {
  const tag = new PlayedTag();
  expect((await hold(tag, 'write', { value, options: { type } })).data).toMatchObject({ written: true, recordType });
  expect(tag.records.map(readRecord)).toEqual([value]);
  expect(tag.records[0]?.type).toEqual((recordType === 'uri' ? linkRecord : textRecord)(value).type);
});

it('guards a tag by a password, and frees it again', async () => {
  const tag = new PlayedTag();
  expect((await hold(tag, 'setpassword', { password: 'abcdef' })).data).toMatchObject({ passwordSet: true });
  expect(tag.guardedFrom).toBe(4);
  expect(short(await hold(tag, 'write', { value: 'x' })).code).toBe('nfc_write_failed');
  expect(short(await hold(tag, 'removepassword', { password: 'zzzz' })).code).toBe('nfc_auth_failed');
  expect((await hold(tag, 'setpassword', { password: 'abcd' })).data).toMatchObject({ alreadyProtected: true });
  expect((await hold(tag, 'removepassword', { password: 'abcd' })).data).toMatchObject({ passwordRemoved: true });
  expect((await hold(tag, 'removepassword', { password: 'abcd' })).data).toMatchObject({ wasProtected: false });
});

it.each([
  { why: 'its settings are locked', tag: new PlayedTag({ isLocked: true }) },
  { why: 'it is another kind', tag: new PlayedTag({ capability: [0xe1, 0x10, 0x01, 0] }) },
])('says so when a tag takes no password: $why', async ({ tag }) => {
  expect(short(await hold(tag, 'setpassword', { password: 'abcd' })).code).toBe('nfc_password_failed');
  expect(tag.guardedFrom).toBe(255);
});

it('writes nothing of the person’s to a tag that a code on a wall asks for', async () => {
  const tag = new PlayedTag();
  await runCommand(command, 'write', { value: 'I am {{person.givenName}}' }, { asker: { open: 'code' } });
  standIns.presentTag(tag);
  expect(tag.records).toEqual([]);
});
