/** "web": opens a page in the app, in a browser that lies over it, or in the system's browser. */

import { messageOr } from '@/core/errors/caught';
import { type Address, readAddress } from '@/platform/address';
import { openLink } from '@/shared/openLink';
import { openOver } from '@/shared/strangePages';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { namedBy } from '../../asker';
import { BaseActionCommand } from '../../command/baseCommand';
import { textIn } from '../../command/data';
import { addressToOpen, isLeavingWanted } from '../../command/leaving';
import { done, failed } from '../../command/results';
import { type CommandHandler, refuseUnwanted, verb } from '../../command/verb';
import type { ActionContext } from '../../types';
import { ActionObject, WebAction } from '../../vocabulary';

type Open = (url: Address, opener?: ActionContext) => Promise<void>;
const WAYS: Readonly<Record<string, Open>> = { browser: openLink, native: openOver };
const openInside: Open = (url, opener) => showBrowser({ url, title: url, namedBy: namedBy(opener?.asker) });

export class WebActionCommand extends BaseActionCommand {
  readonly object = ActionObject.WEB;
  protected override readonly verbTable = () => import('./webVerbs');

  private readonly open: CommandHandler = async (data, run) => {
    const action = WebAction.OPEN;
    const { context } = run.command;
    const url = addressToOpen(
      (given) => readAddress(textIn(given, 'param.uri') ?? textIn(given, 'param.url') ?? ''),
      run,
    );
    if (!url) return failed('INVALID_URL', 'uri is required to open', { action });
    if (!(await isLeavingWanted(url, run))) return refuseUnwanted(action);
    const mode = textIn(data, 'param.uriMode') ?? 'web';
    const openPage = Object.hasOwn(WAYS, mode) ? WAYS[mode] : openInside;
    try {
      await (openPage ?? openInside)(url, context);
      return done({ action, url, mode, opened: true });
    } catch (cause) {
      return failed('URL_OPEN_ERROR', messageOr(cause, 'Failed to open URL'), { action, url, mode });
    }
  };

  readonly handlers = { [WebAction.OPEN]: verb(this.open) };
}
