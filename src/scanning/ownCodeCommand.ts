/** "orvikcode": hands a code to the app as if the person had scanned it. */
import type { Asker } from '@/actions/asker';
import { BaseActionCommand } from '@/actions/command/baseCommand';
import { CommandError } from '@/actions/command/commandError';
import { asWritten, type CommandData, flagIn, recordIn, textIn } from '@/actions/command/data';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { type Verb, verb } from '@/actions/command/verb';
import type { CommandResult } from '@/actions/types';
import { ActionObject, OrvikCodeAction } from '@/actions/vocabulary';
import { isRetryableError } from '@/core/errors/actionErrors';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import type { CodeOrigin } from './ownCode/services';
import type { OrvikCodeService } from './ownCodeService';

interface Services extends CommandServices {
  orvikCodeService: Pick<OrvikCodeService, 'decode' | 'run' | 'validate'>;
}

const BAD_INPUT = { category: 'validation', severity: 'high', retryable: false } as const;
const OWN_FAILURE = { category: 'system', severity: 'medium', retryable: true } as const;

const checksIn = (data: CommandData) => ({
  validateTiming: flagIn(data, 'validateTiming') ?? true,
  validateVersion: flagIn(data, 'validateVersion') ?? true,
});

/** Whole records in the data, of which the ids count. */
function originIn(data: CommandData): CodeOrigin {
  const [id, masterId] = [textIn(data, 'cardContext.id'), textIn(data, 'cardContext.masterId')];
  const spot = asWritten(recordIn(data, 'spotContext'));
  return {
    ...(id && masterId && { cardContext: { id, masterId } }),
    ...(spot && { spotContext: spot }),
  };
}

export class OrvikCodeActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.ORVIKCODE;
  protected override readonly verbTable = () => import('./ownCodeVerbs');

  private readonly withCode = (
    work: (code: string, data: CommandData, services: Services['orvikCodeService'], asker?: Asker) => Promise<object>,
  ): Verb =>
    verb(async (data, { command }) => {
      const code = textIn(data, 'qrcode');
      if (!code) return failed('MISSING_QRCODE', 'QR code is required', undefined, BAD_INPUT);
      return done({ ...(await work(code, data, this.services.orvikCodeService, command.context?.asker)) });
    });

  readonly handlers = {
    [OrvikCodeAction.DECODE]: this.withCode((code, data, codes) => codes.decode(code, checksIn(data))),
    [OrvikCodeAction.HANDLE]: this.withCode(async (code, data, codes, asker) => {
      const { success, error } = await codes.run(code, { ...checksIn(data), ...originIn(data), asker });
      // Whoever repeats has to hear that the code may do another time.
      if (isRetryableError(error))
        throw new CommandError(ACTION.ACTION_FAILED, error?.message, { originalError: error });
      return { handled: success };
    }),
    [OrvikCodeAction.VALIDATE]: this.withCode(async (code, _data, codes) => ({ valid: await codes.validate(code) })),
  };

  protected override refuse(action: string): CommandResult {
    return failed('UNKNOWN_ACTION', `Unknown OrvikCode action: ${action}`, undefined, BAD_INPUT);
  }

  protected override fail(_action: string, cause: unknown): CommandResult {
    return failed('ORVIKCODE_ERROR', messageOr(cause, 'OrvikCode operation failed'), undefined, OWN_FAILURE);
  }
}
