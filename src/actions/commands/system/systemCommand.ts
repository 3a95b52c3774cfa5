/** "system": the phone's settings, clock and clipboard, and other apps. */

import { OS } from '@/core/device/deviceFacts';
import { messageOr } from '@/core/errors/caught';
import { translate } from '@/core/i18n/translate';
import { getFromClipboard } from '@/core/util/clipboard';
import { mergeObject } from '@/core/util/objects';
import { type Address, readAddress } from '@/platform/address';
import { clipboard } from '@/platform/clipboard';
import { links } from '@/platform/links';
import { getOffset, syncTime } from '@/remote/api/clock';
import { openLink } from '@/shared/openLink';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { namedBy } from '../../asker';
import { BaseActionCommand, type CommandRun } from '../../command/baseCommand';
import { quote } from '../../command/consent';
import { type CommandData, listIn, memberIn, namesIn, recordIn, textIn } from '../../command/data';
import { shownTextIn } from '../../command/displayText';
import { addressToOpen, isLeavingWanted } from '../../command/leaving';
import { done, failed } from '../../command/results';
import { ASKS_ITSELF, type CommandHandler, refuseUnwanted, verb } from '../../command/verb';
import type { CommandResult } from '../../types';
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
async function wasTaken(url: Address, run: CommandRun): Promise<boolean | 'unwanted'> {
  try {
    if (!(await links.canOpen(url))) return false;
    if (!(await isLeavingWanted(url, run))) return 'unwanted';
    await openLink(url, run.command.context);
    return true;
  } catch {
    return false;
  }
}

/** As the person is shown it. */
const textToCopy = (data: CommandData): string => shownTextIn('system.toclipboard', data, 'text', 'write');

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
    const text = textToCopy(data);
    await clipboard.write(text);
    return done({ action: SystemAction.TOCLIPBOARD, text, copied: true });
  };

  /** People copy passwords, so they see what a page would get, and it gets nothing else. */
  private readonly paste: CommandHandler = async (_data, run) => {
    const action = SystemAction.FROMCLIPBOARD;
    const text = await getFromClipboard();
    const title = translate('actions.questions.give', { brand: await this.nameAsker(run) });
    if (text && !(await run.agree({ title, message: quote(text) }))) return refuseUnwanted(action);
    return { ...done({ action, text }), value: text };
  };

  private readonly openApp: CommandHandler = async (data, run) => {
    const { command } = run;
    const action = SystemAction.OPENAPP;
    const param = readTarget(data);
    const find = (read: (given: CommandData) => string | undefined) =>
      addressToOpen((given) => readAddress(read(readTarget(given)) ?? ''), run);
    const opened = (uri: string, mode: string): CommandResult =>
      done({ action, uri, platform: OS, mode, opened: true });
    const direct = find((given) => textIn(given, 'uri'));
    if (direct) {
      if (!(await isLeavingWanted(direct, run))) return refuseUnwanted(action);
      await openLink(direct, command.context);
      return opened(direct, 'direct');
    }
    if (!listIn(param, 'mode')) throw new Error('Invalid param: requires uri string or mode array');
    const modes = namesIn(param, 'mode');
    for (const mode of modes) {
      const uri = find((given) => linkFor(given, mode));
      if (!uri) continue;
      const isTaken = mode === 'web' || (await wasTaken(uri, run));
      if (!isTaken) continue;
      if (isTaken === 'unwanted') return refuseUnwanted(action);
      if (mode === 'web') await showBrowser({ url: uri, title: uri, namedBy: namedBy(command.context?.asker) });
      return opened(uri, mode);
    }
    const message = `No openable URI found for modes: ${modes.join(', ')}`;
    return failed('OPENAPP_NO_HANDLER', message, { action, modes }, TRAITS);
  };

  readonly handlers = {
    [SystemAction.SETTINGS]: verb(this.openSettings),
    [SystemAction.TIME]: verb(this.tellTime),
    [SystemAction.TIMESYNC]: verb(this.correctTime),
    [SystemAction.TOCLIPBOARD]: verb(this.copy, (data) => ({
      title: translate('actions.questions.copy'),
      message: quote(textToCopy(data)),
    })),
    [SystemAction.FROMCLIPBOARD]: verb(this.paste, ASKS_ITSELF),
    [SystemAction.OPENAPP]: verb(this.openApp, ASKS_ITSELF),
  };

  protected override fail(action: string, cause: unknown): CommandResult {
    const [code, message] = FAILURES[action] ?? ['SYSTEM_ERROR', 'System action failed'];
    return failed(code, `${message}: ${messageOr(cause)}`, { action }, TRAITS);
  }
}
