/** The page of a message for the screen that shows it. */
import { useCallback, useEffect, useRef, useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import { type MessagePage, messageHTMLCache } from '../pageCache';
import type { PageFrame } from './constants';
import type { MessagePart } from './paths';

interface ShownPage {
  /** Nothing until it is ready. */
  readonly page: MessagePage | null;
  /** It can't be had now. It comes by itself with its files, or with the network. */
  readonly hasFailed: boolean;
  readonly retry: () => void;
}

/**
 * A page `thatStays` is the same until it is left, whatever happens to its message: people may have begun to fill
 * something in. Others follow their message.
 */
export function useMessagePage(
  message: Stored<Message> | null,
  part: MessagePart,
  frame: PageFrame,
  thatStays = false,
): ShownPage {
  const [run, setRun] = useState(0);
  const [state, setState] = useState<Omit<ShownPage, 'retry'>>(() => ({
    page: message && messageHTMLCache.find(message, part, frame),
    hasFailed: false,
  }));
  const latest = useRef({ message, frame, state });
  latest.current = { message, frame, state };
  const version = message && messageHTMLCache.versionFor(message, part, frame);
  const wanted = thatStays ? version && message?.id : version;

  useEffect(() => {
    const { message: current, frame: place, state: shown } = latest.current;
    if (!wanted || !current?.isValid()) return;
    if (shown.page && (thatStays ? run === 0 : shown.page.version === wanted)) return;
    let isWanted = true;
    messageHTMLCache.prepare(current, part, place).then((page) => {
      if (isWanted) setState({ page, hasFailed: !page });
    });
    return () => {
      isWanted = false;
    };
  }, [wanted, part, run, thatStays]);

  const retry = useCallback(() => {
    const { message: current } = latest.current;
    if (current?.isValid()) messageHTMLCache.forget(current.id);
    setRun((count) => count + 1);
  }, []);
  const tryAgain = () => {
    if (latest.current.state.hasFailed) retry();
  };
  useEventSubscription(Events.NETWORK_ONLINE, tryAgain);
  useEventSubscription(
    Events.MESSAGE_RESOURCES_READY,
    ({ messageId, type }) => {
      if (messageId === message?.id && type === part) tryAgain();
    },
    [message?.id, part],
  );
  return { ...state, retry };
}
