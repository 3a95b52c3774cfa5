/** "system": the phone's settings, clock and clipboard, and other apps. */

import { OS } from '@/core/device/deviceFacts';
import { messageOr } from '@/core/errors/caught';
import { getFromClipboard } from '@/core/util/clipboard';
import { mergeObject } from '@/core/util/objects';
import { type Address, readAddress } from '@/platform/address';
import { clipboard } from '@/platform/clipboard';
import { links } from '@/platform/links';
import { getOffset, syncTime } from '@/remote/api/clock';
import { openLink } from '@/shared/openLink';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { isAnybodys } from '../../asker';
import { BaseActionCommand } from '../../command/baseCommand';
import { type CommandData, listIn, memberIn, namesIn, recordIn, textIn } from '../../command/data';
import { shownTextIn } from '../../command/displayText';
import { done, failed } from '../../command/results';
import { type CommandHandler, refuseOutsider, verb } from '../../command/verb';
import type { ActionContext, CommandResult } from '../../types';
import { ActionObject, SystemAction } from '../../vocabulary';

const FAILURES: Readonly<Record<string, readonly [code: string, message: string]>> = {
  [SystemAction.SETTINGS]: ['SETTINGS_ERROR', 'Settings failed'],
  [SystemAction.TIME]: ['TIME_ERROR', 'Time failed'],
  [SystemAction.TIMESYNC]: ['TIMESYNC_ERROR', 'Time sync failed'],
  [SystemAction.TOCLIPBOARD]: ['CLIPBOARD_ERROR', 'Clipboard copy failed'],
  [SystemAction.FROMCLIPBOARD]: ['CLIPBOARD_ERROR', 'Clipboard read failed'],
  [SystemAction.OPENAPP]: ['OPENAPP_ERROR', 'Open app failed'],
};
const TRAITS = { category: 'system', severity: 'medium', retryable: false } as const;

const linkFor = (param: CommandData, mode: string): string | undefined =>
  textIn(param, mode) || textIn(param, `${mode}.uri`);

/** What is said for this phone's system wins over what is said for all. */
function readTarget(data: CommandData): CommandData {
  const forAll = recordIn(data, 'param');
  const forSystem = recordIn(data, `platform.${OS}.param`);
  if (!forAll && !forSystem) {
    throw new Error('Invalid data: param object is required (either at root or in platform[OS].param)');
  }
  return mergeObject(forAll, forSystem);
}

/** The system says whether some app takes the link; one that then fails is passed over, too. */
async function wasTaken(url: Address, opener?: ActionContext): Promise<boolean> {
  try {
    if (!(await links.canOpen(url))) return false;
    await openLink(url, opener);
    return true;
  } catch {
    return false;
  }
}

export class SystemActionCommand extends BaseActionCommand {
  readonly object = ActionObject.SYSTEM;
  protected override readonly verbTable = () => import('./systemVerbs');

  private readonly openSettings: CommandHandler = async () => {
    await links.openAppSettings();
    return done({ action: SystemAction.SETTINGS, opened: true });
  };

  private readonly tellTime: CommandHandler = () => done({ action: SystemAction.TIME, timestamp: Date.now() });

  private readonly correctTime: CommandHandler = async () => {
    await syncTime();
    return done({ action: SystemAction.TIMESYNC, timestamp: Date.now(), offset: getOffset(), synced: true });
  };

  private readonly copy: CommandHandler = async (data) => {
    if (memberIn(data, 'text') === undefined) throw new Error('Invalid data: text property is required');
    const text = shownTextIn('system.toclipboard', data, 'text', 'write');
    await clipboard.write(text);
    return done({ action: SystemAction.TOCLIPBOARD, text, copied: true });
  };

  private readonly paste: CommandHandler = async (_data, { admit }) => {
    const action = SystemAction.FROMCLIPBOARD;
    // People copy passwords, and whoever has written a code or a link is nobody that they know.
    if (!(await admit('brandItself'))) return refuseOutsider(action);
    const text = await getFromClipboard();
    return { ...done({ action, text }), value: text };
  };

  private readonly openApp: CommandHandler = async (data, { command, reach }) => {
    const param = readTarget(data);
    const find = (read: (given: CommandData) => string | undefined) =>
      reach((given) => readAddress(read(readTarget(given)) ?? '')).to;
    const opened = (uri: string, mode: string): CommandResult =>
      done({ action: SystemAction.OPENAPP, uri, platform: OS, mode, opened: true });
    const direct = find((given) => textIn(given, 'uri'));
    if (direct) {
      await openLink(direct, command.context);
      return opened(direct, 'direct');
    }
    if (!listIn(param, 'mode')) throw new Error('Invalid param: requires uri string or mode array');
    const modes = namesIn(param, 'mode');
    for (const mode of modes) {
      const uri = find((given) => linkFor(given, mode));
      if (!uri) continue;
      if (mode === 'web') await showBrowser({ url: uri, title: uri, isAnybodys: isAnybodys(command.context?.asker) });
      else if (!(await wasTaken(uri, command.context))) continue;
      return opened(uri, mode);
    }
    const message = `No openable URI found for modes: ${modes.join(', ')}`;
    return failed('OPENAPP_NO_HANDLER', message, { action: SystemAction.OPENAPP, modes }, TRAITS);
  };

  readonly handlers = {
    [SystemAction.SETTINGS]: verb(this.openSettings),
    [SystemAction.TIME]: verb(this.tellTime),
    [SystemAction.TIMESYNC]: verb(this.correctTime),
    [SystemAction.TOCLIPBOARD]: verb(this.copy),
    [SystemAction.FROMCLIPBOARD]: verb(this.paste),
    [SystemAction.OPENAPP]: verb(this.openApp),
  };

  protected override fail(action: string, cause: unknown): CommandResult {
    const [code, message] = FAILURES[action] ?? ['SYSTEM_ERROR', 'System action failed'];
    return failed(code, `${message}: ${messageOr(cause)}`, { action }, TRAITS);
  }
}
