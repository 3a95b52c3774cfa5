/** What the app puts before the person by itself, and the words in which its finding, showing and answering speak. */
import type { Asker } from '@/actions/asker';
import type { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';

/** One pop-up or prompt. */
export type Engage = {
  /** Under it the engagement is answered, and not shown again. */
  readonly engageId: string;
  readonly object: string;
  /** How it is shown. */
  readonly action: string;
  readonly cardId?: string;
  readonly issuedAt?: Date;
  /** The server has left it on the phone: it comes again until it is completed. */
  readonly isStored?: boolean;
  readonly data: PlainObject;
};

/**
 * "busy": the person was at something else by then, and nothing has been shown. "void": there was nothing to show.
 */
export type Outcome = 'shown' | 'busy' | 'void';

export interface EngagementAnswer {
  readonly engageId?: string;
  /** The person is on their way to a screen: nothing else is to come before they are there. */
  readonly skipRediscovery?: boolean;
  /** Not to be shown again before the next start. */
  readonly sessionDismiss?: boolean;
  /** Something else took its place before the person could answer. */
  readonly isInterrupted?: boolean;
}

/** Asks for an engagement to be shown. Pages and links ask, too, so nothing in it is certain. */
export interface EngagementRequest {
  readonly engageId: string;
  readonly action: string;
  readonly object?: unknown;
  readonly type?: unknown;
  readonly permission?: unknown;
  readonly variant?: unknown;
  readonly force?: unknown;
  /** Where to go once the camera is allowed: {`payload`}, a navigation request. */
  readonly resumeAction?: unknown;
  /** Whoever has written that, if not the product. */
  readonly asker?: Asker;
  readonly props?: unknown;
  /** Told once. Who doesn't ask gets it shown as soon as nothing else is, over whatever the person is at. */
  readonly onOutcome?: (outcome: Outcome) => void;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.ENGAGEMENT_READY]: EngagementRequest;
    [Events.ENGAGEMENT_ACCEPTED]: EngagementAnswer;
    [Events.ENGAGEMENT_DECLINED]: EngagementAnswer;
    [Events.ENGAGEMENT_CLOSED]: EngagementAnswer;
    [Events.UPDATE_AVAILABLE]: {
      readonly type: string;
      readonly current: string;
      readonly latest: string;
      readonly minimum?: string;
    };
  }
}
