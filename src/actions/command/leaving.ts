/** The way out of the app, for addresses that others have written. */
import { translate } from '@/core/i18n/translate';
import { isAppAddress } from '@/core/settings/appAddresses';
import { withoutPlaceholders } from '@/core/util/templates';
import { type Address, hostOf } from '@/platform/address';
import { openWith } from '@/platform/links/intents';
import { isScanned } from '../asker';
import type { CommandRun } from './baseCommand';
import { quotable } from './consent';
import type { CommandData } from './data';

/**
 * The address that `read` finds in the command. Nobody is asked before a page opens, and many a brand's site sends people
 * on to wherever its address says. So what anybody has written tells nothing of the person there, unless they stand before
 * the code.
 */
export function addressToOpen(
  read: (data: CommandData) => Address | undefined,
  { command: { context, data }, reach }: CommandRun,
): Address | undefined {
  const { asker } = context ?? {};
  const isTold = !asker?.open || isScanned(asker);
  return reach((given) => read(isTold ? given : withoutPlaceholders(data))).to;
}

const nameOf = (address: Address): string => {
  const scheme = address.slice(0, address.indexOf(':') + 1);
  const host = hostOf(address);
  return quotable(host ? `${scheme}//${host}` : scheme);
};

/**
 * Any app can stand behind an address that is none of the web, so whoever follows a code or a link is asked. One that
 * leads into this app stays here, where it may do no more than whoever has written it.
 */
export async function isLeavingWanted(address: Address, { admit, agree, command }: CommandRun): Promise<boolean> {
  let link = address;
  await openWith(async (found) => {
    link = found;
  }, address);
  if (/^https?:/.test(link) || isAppAddress(link) || (await admit('brandItself'))) return true;
  const by = command.context?.asker?.open ?? 'page';
  return agree({
    title: translate('actions.questions.leave.title'),
    message: translate(`actions.questions.leave.${by}`, { address: nameOf(link) }),
  });
}
