import { AppActionCommand } from '@/actions/commands/app/appCommand';
import { CommunicateActionCommand } from '@/actions/commands/communicate/communicateCommand';
import { FileActionCommand } from '@/actions/commands/file/fileCommand';
import { InteractActionCommand } from '@/actions/commands/interact/interactCommand';
import { PermissionActionCommand } from '@/actions/commands/permissions/permissionCommand';
import { ActionActionCommand } from '@/actions/commands/storedActionCommand';
import { ActionService } from '@/actions/service/actionService';
import { createActionRepositoryService } from '@/actions/stored/actionRepository';
import { getPartyServices } from '@/core/services';
import type { Area } from './area';
import { ComingCommand } from './coming/refusals';

export const actions = {
  services: {
    actionRepository: ({ eventEmitter, personService }) => createActionRepositoryService(eventEmitter, personService),
    actionService: (services, { commands }) => {
      const { eventEmitter, actionRepository } = services;
      return new ActionService({ eventEmitter, actionRepository, commands, servicesOf: getPartyServices });
    },
  },
  commands: {
    action: () => new ActionActionCommand(getPartyServices),
    app: () => new AppActionCommand(getPartyServices),
    communicate: () => new CommunicateActionCommand(getPartyServices),
    file: () => new FileActionCommand(getPartyServices),
    interact: () => new InteractActionCommand(getPartyServices),
    permissions: () => new PermissionActionCommand(getPartyServices),

    network: (object) => new ComingCommand(object),
    remote: (object) => new ComingCommand(object),
    sync: (object) => new ComingCommand(object),
    system: (object) => new ComingCommand(object),
    track: (object) => new ComingCommand(object),
    web: (object) => new ComingCommand(object),
  },
} satisfies Area;
