/** "place": shows a card's places on the map. */
import { BaseActionCommand } from '@/actions/command/baseCommand';
import { textIn } from '@/actions/command/data';
import { done, failed } from '@/actions/command/results';
import { type CommandHandler, programOf, verb, verbToward } from '@/actions/command/verb';
import type { CommandResult } from '@/actions/types';
import { ActionObject, PlaceAction } from '@/actions/vocabulary';
import { ACTION } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';

export class PlaceActionCommand extends BaseActionCommand {
  readonly object = ActionObject.PLACE;
  protected override readonly verbTable = () => import('./placeVerbs');

  private readonly viewOne: CommandHandler = async (data, { command, context }) => {
    const action = PlaceAction.VIEWMAP;
    const placeId = textIn(data, 'placeId') ?? '';
    const place = placeId ? await this.services.placeRepository.findById(placeId) : null;
    if (!place) return failed(ACTION.ACTION_NOT_FOUND, 'Place not found', { action, placeId });
    // A place that the person has added belongs to one card, whichever asks for it.
    const cardId = place.cardId ?? context.card?.id ?? command.context?.cardId;
    return this.show({ placeId: place.id, cardId }, { action, placeId: place.id, cardId });
  };

  private readonly viewNearest: CommandHandler = async (data) => {
    const action = PlaceAction.VIEWNEAREST;
    const masterId = textIn(data, 'masterId') ?? '';
    const [card] = await this.services.cardRepository.findByMasterIds([masterId]);
    if (!card) return failed(ACTION.ACTION_NOT_FOUND, 'No card found for master', { action, masterId });
    return this.show({ cardId: card.id }, { action, masterId, cardId: card.id });
  };

  readonly handlers = {
    [PlaceAction.VIEWMAP]: verb(this.viewOne),
    [PlaceAction.VIEWNEAREST]: verbToward(programOf, this.viewNearest),
  };

  protected override refuse(action: string): CommandResult {
    return failed(ACTION.ACTION_INVALID, `Unsupported place action: ${action}`, { action });
  }

  private show(params: PlainObject, answer: PlainObject): CommandResult {
    this.publish(Events.NAVIGATION_REQUESTED, { flowType: 'action', screen: 'PlaceMap', params });
    return done({ ...answer, navigating: true });
  }
}
