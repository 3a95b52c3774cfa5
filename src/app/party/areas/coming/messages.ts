import type { EventBus } from '@/core/events/bus';
import { type Message, MessageModel } from '@/data/records/message';
import type { DiscoverMessages } from '@/settings/discover/discoverService';
import { ComingRepository, nothing, refuse } from './refusals';

export class MessageRepository extends ComingRepository<Message> implements DiscoverMessages {
  constructor(eventEmitter: EventBus) {
    super(MessageModel, eventEmitter);
  }

  readonly getDiscoverSystemTagCounts = async () => new Map<string, number>();
  readonly getDiscoverTopicCounts = async () => new Map<string, number>();
  readonly findDiscoverBySystemTag = async () => [];
  readonly findDiscoverByCategory = async () => [];
  readonly findDiscoverMessages = async () => [];
  readonly clearTopicCountCache = (): void => undefined;
}

export const messageService = { updateRemote: refuse, cleanupMessages: nothing };
export const messageResourceService = { removeMessageResources: nothing, fetchResources: nothing };

declare module '@/core/services' {
  interface PartyServices {
    messageRepository: MessageRepository;
    messageService: typeof messageService;
    messageResourceService: typeof messageResourceService;
  }
}
