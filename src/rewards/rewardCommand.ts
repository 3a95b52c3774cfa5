/** "reward": asks a brand for one of its stamp cards. */
import { BaseActionCommand, type CommandRun } from '@/actions/command/baseCommand';
import { type CommandData, numberIn, textIn } from '@/actions/command/data';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { programOf, verbOn } from '@/actions/command/verb';
import type { CommandResult } from '@/actions/types';
import { ActionObject } from '@/actions/vocabulary';
import { messageOr } from '@/core/errors/caught';
import type { RewardService } from './rewardService';

interface RewardCommandServices extends CommandServices {
  readonly rewardService: Pick<RewardService, 'requestReward'>;
}

export class RewardActionCommand extends BaseActionCommand<RewardCommandServices> {
  readonly object = ActionObject.REWARD;
  protected override readonly verbTable = () => import('./rewardVerbs');

  private readonly request = async (data: CommandData, _run: CommandRun, program = { masterId: '' }) => {
    const { masterId } = program;
    const [cardId = '', id = ''] = ['cardId', 'id'].map((name) => textIn(data, name)?.trim());
    const quantity = numberIn(data, 'quantity');
    const rewards = await this.services.rewardService.requestReward(masterId, cardId, id, quantity);
    return done({ action: 'request', rewards: rewards.map((reward) => reward.id), count: rewards.length });
  };

  readonly handlers = { request: verbOn(programOf, this.request) };

  protected override fail(action: string, cause: unknown): CommandResult {
    const message = `Reward action failed: ${messageOr(cause, 'Unknown error')}`;
    return failed('REWARD_ERROR', message, { action }, { category: 'business', severity: 'medium', retryable: false });
  }
}
