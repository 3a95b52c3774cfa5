/** "communicate": hands a conversation over to another app, already begun. */

import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { cleanseMobileNumber, formatMobileNumber } from '@/core/phone/digits';
import { withoutPlaceholders } from '@/core/util/templates';
import { toDisplayString } from '@/core/util/text';
import { type Address, addressOf, readAddress } from '@/platform/address';
import { links } from '@/platform/links';
import { shareOut } from '@/platform/share';
import { DISMISSED } from '@/platform/share/types';
import { openLink } from '@/shared/openLink';
import { BaseActionCommand } from '../../command/baseCommand';
import { type CommandData, listIn, memberIn, textIn } from '../../command/data';
import { addressToOpen, isLeavingWanted } from '../../command/leaving';
import { done, failed } from '../../command/results';
import { ASKS_ITSELF, type CommandHandler, refuseUnwanted, verb } from '../../command/verb';
import type { ActionContext, CommandResult } from '../../types';
import { ActionObject, CommunicateAction } from '../../vocabulary';

const FAILURES: Readonly<Record<string, string>> = {
  [CommunicateAction.CALL]: 'Failed to initiate call',
  [CommunicateAction.EMAIL]: 'Failed to open email',
  [CommunicateAction.SMS]: 'Failed to open SMS composer',
  [CommunicateAction.CHAT]: 'Failed to open chat',
  [CommunicateAction.MESSAGING]: 'Failed to open share sheet',
};

const query = (members: ReadonlyArray<readonly [name: string, value: string | undefined]>): string => {
  const given = members.flatMap(([name, value]) => (value === undefined ? [] : `${name}=${encodeURIComponent(value)}`));
  return given.length > 0 ? `?${given.join('&')}` : '';
};

/** What people will read, without anything that was meant for the app. */
const textOf = (data: CommandData, field: string): string => withoutPlaceholders(textIn(data, field) ?? '');

/** The reason why no app took the link, if none did. */
async function tryOpen(link: Address, opener?: ActionContext): Promise<string | null> {
  try {
    await openLink(link, opener);
    return null;
  } catch (cause) {
    return messageOr(cause);
  }
}

export class CommunicateActionCommand extends BaseActionCommand {
  readonly object = ActionObject.COMMUNICATE;
  protected override readonly verbTable = () => import('./communicateVerbs');

  private readonly call: CommandHandler = async (_data, { shown: data }) => {
    const number = cleanseMobileNumber(toDisplayString(memberIn(data, 'number')));
    const url = addressOf(`tel:${formatMobileNumber(number)}`);
    await links.open(url);
    return done({ action: CommunicateAction.CALL, number, url });
  };

  private readonly email: CommandHandler = async (_data, { shown: data }) => {
    const [subject, body] = [textOf(data, 'subject'), textOf(data, 'body')];
    const address = textIn(data, 'address') ?? '';
    const members = [
      ['cc', textIn(data, 'cc')],
      ['bcc', textIn(data, 'bcc')],
      ['subject', subject || undefined],
      ['body', body || undefined],
    ] as const;
    const url = addressOf(`mailto:${address}${query(members)}`);
    await links.open(url);
    return done({ action: CommunicateAction.EMAIL, address, subject, body, url });
  };

  private readonly sms: CommandHandler = async (_data, { shown: data }) => {
    const recipients = listIn(data, 'recipients') ?? [memberIn(data, 'recipients')];
    const body = textOf(data, 'body');
    const url = addressOf(`sms:${recipients.join(',')}${query([['body', body || undefined]])}`);
    await links.open(url);
    return done({ action: CommunicateAction.SMS, recipients, body, completed: true, method: 'url_scheme', url });
  };

  /** In the chat app, or on its web page when the app is not there. */
  private readonly chat: CommandHandler = async (data, run) => {
    const { action, context } = run.command;
    const app = addressToOpen((given) => readAddress(textOf(given, 'app.uri')), run);
    const web = addressToOpen((given) => readAddress(textOf(given, 'web') || textOf(given, 'web.uri')), run);
    const answer = (uri: string, mode: 'app' | 'web'): CommandResult =>
      done({ action: CommunicateAction.CHAT, name: memberIn(data, 'name'), uri, mode });

    const first = app ?? web;
    if (first && !(await isLeavingWanted(first, run))) return refuseUnwanted(action);
    const appReason = app ? await tryOpen(app, context) : null;
    if (app && appReason === null) return answer(app, 'app');
    if (!web) {
      if (!app) return failed(ACTION.ACTION_MISSING_PARAM, 'No valid URI provided for chat');
      return failed(ACTION.ACTION_FAILED, `Failed to open app URL: ${appReason}. No web fallback available.`);
    }
    const webReason = await tryOpen(web, context);
    if (webReason === null) return answer(web, 'web');
    if (!app) return failed(ACTION.ACTION_FAILED, webReason);
    return failed(ACTION.ACTION_FAILED, `Failed to open both app (${appReason}) and web (${webReason}) URLs`);
  };

  private readonly share: CommandHandler = async (_data, { shown: data }) => {
    const action = CommunicateAction.MESSAGING;
    const message = textOf(data, 'message');
    const subject = textOf(data, 'subject') || undefined;
    try {
      const { message: activityType } = await shareOut({ message, title: subject });
      return done({ action, message, subject, activityType, completed: true });
    } catch (cause) {
      if (messageOr(cause) === DISMISSED) return done({ action, cancelled: true });
      throw cause;
    }
  };

  readonly handlers = {
    [CommunicateAction.CALL]: verb(this.call),
    [CommunicateAction.EMAIL]: verb(this.email),
    [CommunicateAction.SMS]: verb(this.sms),
    [CommunicateAction.CHAT]: verb(this.chat, ASKS_ITSELF),
    [CommunicateAction.MESSAGING]: verb(this.share),
  };

  protected override refuse(action: string): CommandResult {
    return failed(ACTION.ACTION_INVALID_ACTION, `Unsupported communicate action: ${action}`, { action });
  }

  protected override fail(action: string, cause: unknown): CommandResult {
    return failed(ACTION.ACTION_FAILED, messageOr(cause, FAILURES[action]));
  }
}
