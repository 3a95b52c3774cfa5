import { MessagesWidget, ReceiptsWidget } from '@/messages/messagesWidget';
import { page, seeThrough } from '../../navigation/routeOptions';
import type { Area } from './area';
import { MessageRepository, messageResourceService, messageService } from './coming/messages';
import { ComingCommand } from './coming/refusals';

export const messages = {
  services: {
    messageRepository: ({ eventEmitter }) => new MessageRepository(eventEmitter),
    messageService: () => messageService,
    messageResourceService: () => messageResourceService,
  },
  begin: { drawn: ({ messageRepository }) => messageRepository.initialize() },
  commands: { message: (object) => new ComingCommand(object) },
  widgets: { message: () => MessagesWidget, receipt: () => ReceiptsWidget },
  routes: {
    MessageList: { options: () => ({ ...page('slide_from_right'), freezeOnBlur: false }) },
    MessageScreen: { options: () => ({ presentation: 'transparentModal', animation: 'none', ...seeThrough }) },
  },
} satisfies Area;
