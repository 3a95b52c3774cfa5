/** "message": asks a brand for one of its messages. */
import { BaseActionCommand, type CommandRun } from '@/actions/command/baseCommand';
import { CommandError } from '@/actions/command/commandError';
import { type CommandData, textIn } from '@/actions/command/data';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { verbOn } from '@/actions/command/verb';
import type { CommandResult } from '@/actions/types';
import { ActionObject } from '@/actions/vocabulary';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import type { MessageService } from './messageService';

interface MessageCommandServices extends CommandServices {
  readonly messageService: Pick<MessageService, 'requestMessage'>;
}

function required(data: CommandData, name: string, label: string): string {
  const value = textIn(data, name)?.trim();
  if (!value) throw new CommandError(ACTION.ACTION_VALIDATION_ERROR, `${label} is required`);
  return value;
}

interface Program {
  readonly masterId: string;
}
const programOf = (data: CommandData): Program => ({ masterId: required(data, 'masterId', 'Card Master ID') });

export class MessageActionCommand extends BaseActionCommand<MessageCommandServices> {
  readonly object = ActionObject.MESSAGE;
  protected override readonly verbTable = () => import('./messageVerbs');

  private readonly request = async (data: CommandData, _run: CommandRun, { masterId }: Program) => {
    const cardId = required(data, 'cardId', 'Card ID');
    const templateId = required(data, 'templateId', 'Message Template ID');
    const messages = await this.services.messageService.requestMessage(masterId, cardId, templateId);
    return done({ action: 'request', messages: messages.map(({ id }) => id), count: messages.length });
  };

  readonly handlers = { request: verbOn(programOf, this.request) };

  protected override fail(action: string, cause: unknown): CommandResult {
    if (cause instanceof CommandError) throw cause;
    const message = `Message action failed: ${messageOr(cause, 'Unknown error')}`;
    return failed('MESSAGE_ERROR', message, { action }, { category: 'business', severity: 'medium', retryable: false });
  }
}
