import { getPartyServices } from '@/core/services';
import { MessageListScreen } from '@/messages/MessageListScreen';
import { MessageScreen } from '@/messages/MessageScreen';
import { MessageActionCommand } from '@/messages/messageCommand';
import { createMessageRepositoryService } from '@/messages/messageRepository';
import { createMessageService } from '@/messages/messageService';
import { MessagesWidget, ReceiptsWidget } from '@/messages/messagesWidget';
import { followMessageFiles } from '@/messages/pageCache';
import { MessageResourceService } from '@/messages/pages/resourceService';
import { followOrderedBags } from '@/messages/store/orderedBags';
import { forgetMessagePages } from '@/messages/store/session';
import { page, seeThrough } from '../../navigation/routeOptions';
import type { Area } from './area';

export const messages = {
  services: {
    messageRepository: ({ eventEmitter }) => createMessageRepositoryService(eventEmitter),
    messageService: (services) =>
      createMessageService(
        services.messageRepository,
        services.eventEmitter,
        services.remoteService,
        services.messageResourceService,
      ),
    messageResourceService: ({ eventEmitter }) => new MessageResourceService(eventEmitter),
  },
  begin: {
    settled: ({ eventEmitter, messageRepository, messageService }) => {
      void messageService.initialize();
      const releases = [followMessageFiles(eventEmitter), followOrderedBags(eventEmitter, messageRepository)];
      return () => {
        for (const release of releases) release();
      };
    },
  },
  commands: { message: () => new MessageActionCommand(getPartyServices) },
  widgets: { message: () => MessagesWidget, receipt: () => ReceiptsWidget },
  routes: {
    MessageList: {
      screen: () => MessageListScreen,
      options: () => ({ ...page('slide_from_right'), freezeOnBlur: false }),
      takes: ['cardId', 'widgetKey'],
    },
    MessageScreen: {
      screen: () => MessageScreen,
      // Contained, so that what comes over a screen comes over this one, too.
      options: () => ({
        presentation: 'containedTransparentModal',
        animation: 'none',
        gestureEnabled: false,
        ...seeThrough,
      }),
      entity: { kinds: ['message', 'receipt'], param: 'messageId' },
      takes: ['messageId', 'entityId', 'cardId', 'widgetKey'],
    },
  },
  forget: () => forgetMessagePages(),
} satisfies Area;
