import { addressOf } from '@/platform/address';
import { standIns } from '../standIns';
import { links } from './index.web';

beforeEach(() => standIns.installScheme('chat:'));
afterEach(() => standIns.reset());

const PAGE = 'S.browser_fallback_url=https%3A%2F%2Fchat.example%2Fweb%3Fa%3D1';

it.each([
  { link: 'intent://send?to=1#Intent;scheme=chat;package=com.chat;end', opened: 'chat://send?to=1' },
  { link: 'intent:+6581#Intent;scheme=tel;end', opened: 'tel:+6581' },
  { link: `intent://x#Intent;scheme=nobody;${PAGE};end`, opened: 'https://chat.example/web?a=1' },
  { link: `intent:#Intent;action=com.chat.VIEW;${PAGE};end`, opened: 'https://chat.example/web?a=1' },
])('$link opens $opened', async ({ link, opened }) => {
  await links.open(addressOf(link));
  expect(standIns.openedLinks).toEqual([opened]);
});

it.each(['intent://x#Intent;scheme=nobody;end', 'intent://x', 'intent:#Intent;S.browser_fallback_url=nobody:x;end'])(
  'says that nothing opens %s',
  async (link) => {
    await expect(links.open(addressOf(link))).rejects.toThrow();
    expect(standIns.openedLinks).toEqual([]);
  },
);
