/** The classes that carry out actions, one for each object. An area that is built brings its own. */
import { BaseActionCommand, type CommandHandlers } from '@/actions/command/baseCommand';
import { failed } from '@/actions/command/results';
import type { CommandServices, ServicesOf } from '@/actions/command/services';
import { AppActionCommand } from '@/actions/commands/app/appCommand';
import { CommunicateActionCommand } from '@/actions/commands/communicate/communicateCommand';
import { EngageActionCommand } from '@/actions/commands/engage/engageCommand';
import { FileActionCommand } from '@/actions/commands/file/fileCommand';
import { FormActionCommand } from '@/actions/commands/form/formCommand';
import { InteractActionCommand } from '@/actions/commands/interact/interactCommand';
import { LocationActionCommand } from '@/actions/commands/location/locationCommand';
import { PermissionActionCommand } from '@/actions/commands/permissions/permissionCommand';
import { ActionActionCommand } from '@/actions/commands/storedActionCommand';
import type { CommandTable } from '@/actions/service/commandRegistry';
import type { CommandResult } from '@/actions/types';
import { tell } from '@/actions/uiActions';
import type { ActionObject } from '@/actions/vocabulary';
import { CardActionCommand } from '@/cards/actions/cardCommand';
import { BagActionCommand } from '@/commerce/bagCommand';
import { ACTION } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import type { PartyServices } from '@/core/services';
import { validateForm } from '@/forms/validation/validateForm';

/** For objects of areas that are not built yet: the person hears that it was no fault of theirs. */
class ComingCommand extends BaseActionCommand {
  readonly handlers: CommandHandlers = {};

  constructor(
    readonly object: ActionObject,
    servicesOf: ServicesOf<CommandServices>,
  ) {
    super(servicesOf);
  }

  protected override refuse(action: string): CommandResult {
    const result = failed(ACTION.ACTION_INVALID_ACTION, `Not built yet: ${this.object}.${action}`, { action });
    return { ...result, uiActions: [tell(translate('actions.notYet.title'), translate('actions.notYet.message'))] };
  }
}

export function buildCommandTable(servicesOf: ServicesOf<PartyServices>): CommandTable {
  const coming = (object: ActionObject) => () => new ComingCommand(object, servicesOf);
  return {
    action: () => new ActionActionCommand(servicesOf),
    app: () => new AppActionCommand(servicesOf),
    bag: () => new BagActionCommand(servicesOf),
    card: () => new CardActionCommand(servicesOf),
    communicate: () => new CommunicateActionCommand(servicesOf),
    engage: () => new EngageActionCommand(servicesOf),
    file: () => new FileActionCommand(servicesOf),
    form: () => new FormActionCommand(servicesOf, validateForm),
    interact: () => new InteractActionCommand(servicesOf),
    location: () => new LocationActionCommand(servicesOf),
    permissions: () => new PermissionActionCommand(servicesOf),

    machine: coming('machine'),
    media: coming('media'),
    message: coming('message'),
    network: coming('network'),
    nfc: coming('nfc'),
    offer: coming('offer'),
    order: coming('order'),
    orvikcode: coming('orvikcode'),
    pay: coming('pay'),
    place: coming('place'),
    remote: coming('remote'),
    reward: coming('reward'),
    shop: coming('shop'),
    sync: coming('sync'),
    system: coming('system'),
    track: coming('track'),
    web: coming('web'),
  };
}
