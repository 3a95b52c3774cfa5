import { files } from '@/platform/files';
import { standIns } from '@/platform/standIns';
import { runCommand } from '../../testing/runCommand';
import { openWallet } from '../../testing/wallet';
import { FileActionCommand } from './fileCommand';

let command: FileActionCommand;
beforeEach(async () => {
  const { services } = await openWallet();
  command = new FileActionCommand(() => services);
});
afterEach(() => standIns.reset());

const temporary = (name: string) => `${files.temporaryPath}/Downloads/${name}`;

it('writes into the folder for downloads, and shares from there', async () => {
  const path = temporary('today.txt');
  expect(await runCommand(command, 'write', { fileName: 'x', contents: 'soup', path })).toMatchObject({
    data: { path },
  });
  expect(await files.read(path, 'utf8')).toBe('soup');
  const shared = await runCommand(command, 'share', { fileName: 'x', url: `file://${path}` });
  expect(shared).toMatchObject({ success: true, data: { dismissed: false } });
});

const outside = `${files.documentsPath}/wallet.db`;

it.each([
  ['write', { fileName: '../wallet.db', contents: 'x' }],
  ['write', { fileName: 'a', contents: 'x', path: outside }],
  ['write', { fileName: 'a', contents: 'x', path: temporary('../documents/wallet.db') }],
  ['write', { fileName: 'a', contents: 'x', path: `${files.temporaryPath}/shared/orvik.js` }],
  ['share', { fileName: 'a', url: outside }],
  ['share', { fileName: 'a', url: ` file://${outside}` }],
  ['download', { url: 'https://shop.test/a', path: outside }],
  ['download', { url: 'ftp://shop.test/a' }],
  ['share', { fileName: 'a', url: `file://${outside}` }],
  ['share', { fileName: 'a', url: `FILE://${temporary('%2e%2e/wallet.db')}` }],
  ['share', { fileName: 'a' }],
  ['share', { fileName: 'a', contents: 'x', path: temporary('%2e%2e%2fdocuments%2fwallet.db') }],
])('refuses to %s %j', async (action, data) => {
  const { success, error } = await runCommand(command, action, data);
  expect([success, error?.code]).toEqual([false, 'VALIDATION_ERROR']);
  expect(standIns.sharedItems).toEqual([]);
});

it('counts a closed share sheet as done', async () => {
  standIns.dismissShares();
  const result = await runCommand(command, 'share', { fileName: 'a', url: 'https://shop.test' });
  expect(result).toEqual({ success: true, data: { dismissed: true } });
});
