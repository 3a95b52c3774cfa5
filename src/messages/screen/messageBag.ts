/**
 * The bag of a message that sells something: that of its card, so that all lands in one, or one that the message
 * keeps for itself.
 */
import { useEffect, useState } from 'react';
import type { PageBag } from '@/applets/bag/pageBag';
import type { BagPersistence } from '@/commerce/bagRecord';
import { BagService } from '@/commerce/bagService';
import { getPartyServices } from '@/core/services';
import { getField, getText, getValue, isObject, type PlainObject, parseJson } from '@/core/util/objects';
import type { Message } from '@/data/records/message';
import { type BagService as Bags, DEFAULT_BAG } from '@/shared/bag/bagService';
import type { MessageRepositoryService } from '../messageRepository';
import { readPageSource } from '../pages/pageSource';

interface BagPlan extends PageBag {
  /** The message's rules for the bag. */
  readonly policy?: PlainObject;
  /** The message keeps it. */
  readonly isOwn: boolean;
}

export interface MessageBag extends BagPlan {
  readonly bags: Bags;
}

/**
 * None without a card that could buy something. A page that says nothing of a bag can fill one all the same, which
 * keeps its things apart from what else is bought with the card.
 */
export function readBagPlan(message: Message): BagPlan | null {
  const { id, cardId } = message;
  if (!cardId) return null;
  const own = getValue(parseJson(getText(message, '_localStates')), 'bag');
  if (isObject(own)) return { cardId, bagName: getText(own, 'name') || `message-${id}`, isOwn: true };
  const option = getValue(parseJson(getText(message, '_options')), 'bag');
  if (option !== true && !isObject(option)) {
    return readPageSource(message, 'body') ? { cardId, bagName: `message-${id}`, isOwn: false } : null;
  }
  const policy = getField(option, 'policy', 'object');
  return { cardId, bagName: getText(option, 'name') || DEFAULT_BAG, isOwn: false, ...(policy && { policy }) };
}

type Store = Pick<MessageRepositoryService, 'findById' | 'saveStates'>;

/** Where others keep the bags of a card, this keeps one bag in the message. */
const createMessagePersistence = (messages: Store, messageId: string): BagPersistence => ({
  async load() {
    const bag = getValue(parseJson(getText(await messages.findById(messageId), '_localStates')), 'bag');
    if (!isObject(bag)) return null;
    const name = getText(bag, 'name') || `message-${messageId}`;
    return { current: name, bags: [{ ...bag, name }] };
  },
  async save(_cardId, { current, bags }) {
    const bag = bags.find(({ name }) => name === current) ?? bags[0];
    await messages.saveStates(messageId, (states) => ({ ...states, ...(bag && { bag }) }));
  },
});

function openBag(message: Message): MessageBag | null {
  const plan = readBagPlan(message);
  if (!plan) return null;
  const services = getPartyServices();
  const own = plan.isOwn && createMessagePersistence(services.messageRepository, message.id);
  return { ...plan, bags: own ? new BagService(own, services) : services.bagService };
}

/** The same bag for as long as the message is open, whatever is put into it. */
export function useMessageBag(message: Message): MessageBag | null {
  const [bag] = useState(() => openBag(message));
  useEffect(
    () => () => {
      if (bag?.isOwn && bag.bags instanceof BagService) bag.bags.dispose();
    },
    [bag],
  );
  return bag;
}
