import { AppActionCommand } from '@/actions/commands/app/appCommand';
import { CommunicateActionCommand } from '@/actions/commands/communicate/communicateCommand';
import { FileActionCommand } from '@/actions/commands/file/fileCommand';
import { InteractActionCommand } from '@/actions/commands/interact/interactCommand';
import { PermissionActionCommand } from '@/actions/commands/permissions/permissionCommand';
import { RemoteActionCommand } from '@/actions/commands/remote/remoteCommand';
import { ActionActionCommand } from '@/actions/commands/storedActionCommand';
import { NetworkActionCommand } from '@/actions/commands/system/networkCommand';
import { SyncActionCommand } from '@/actions/commands/system/syncCommand';
import { SystemActionCommand } from '@/actions/commands/system/systemCommand';
import { TrackActionCommand } from '@/actions/commands/system/trackCommand';
import { WebActionCommand } from '@/actions/commands/system/webCommand';
import { ActionService } from '@/actions/service/actionService';
import { createActionRepositoryService } from '@/actions/stored/actionRepository';
import { getPartyServices } from '@/core/services';
import type { Area } from './area';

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

    network: () => new NetworkActionCommand(getPartyServices),
    remote: () => new RemoteActionCommand(getPartyServices),
    sync: () => new SyncActionCommand(getPartyServices),
    system: () => new SystemActionCommand(getPartyServices),
    track: () => new TrackActionCommand(getPartyServices),
    web: () => new WebActionCommand(getPartyServices),
  },
} satisfies Area;
