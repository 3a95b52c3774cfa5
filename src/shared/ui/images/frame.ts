/**
 * What one image view shows, through changes of its link.
 *
 * A card's picture gets a new link when the old one expires, and when a photo taken a moment ago
 * has been uploaded. That is the same picture: it stays on screen until the new link has loaded. In
 * a row that a list uses again it is another one, and must be gone at once.
 */

/** What the view is asked to show. */
export interface Target {
  readonly link: string | undefined;
  /** What is pictured, such as a card's id. */
  readonly sourceKey?: string;
  /** The stored picture behind a signed link. */
  readonly imageId?: string;
}

export interface Frame extends Target {
  /** Another one empties the view. */
  readonly generation: number;
  /** The picture on screen, which a new link may still have to replace. */
  readonly shown?: Target;
  /** Where the picture came from that was drawn first. Only that one fades in; what replaces it is simply there. */
  readonly firstDrawn?: string;
  readonly hasFailed: boolean;
  /** The link has had its second try since the network was there. */
  readonly isRetried?: boolean;
  /** In place of the link, which had expired. */
  readonly freshLink?: string;
  /** A link that is refused although it is new is not renewed again. */
  readonly isRenewed?: boolean;
}

export const isFile = (link: string | undefined): boolean => link?.startsWith('file://') ?? false;

export const firstFrame = (target: Target): Frame => ({ ...target, generation: 0, hasFailed: false });

const isSameTarget = (one: Target, other: Target): boolean =>
  one.link === other.link && one.sourceKey === other.sourceKey && one.imageId === other.imageId;

/** Whether what is on screen pictures the same thing as the next link. */
function staysOnScreen({ shown }: Frame, next: Target): boolean {
  if (!shown || !next.link || !next.sourceKey || shown.sourceKey !== next.sourceKey) return false;
  return isFile(shown.link) || (shown.imageId !== undefined && shown.imageId === next.imageId);
}

/** The frame for what is asked now; the same one while that has not changed. */
export function follow(frame: Frame, { link, sourceKey, imageId }: Target): Frame {
  const target: Target = { link, sourceKey, imageId };
  if (isSameTarget(frame, target)) return frame;
  const isPending = frame.shown !== undefined && frame.shown.link !== frame.link;
  if (link === frame.link && !isPending) return { ...frame, ...target, shown: frame.shown && target };
  // The fresh link has been stored and comes back.
  if (link && link === frame.freshLink) {
    return { ...frame, ...target, freshLink: undefined, shown: isPending ? frame.shown : frame.shown && target };
  }
  if (staysOnScreen(frame, target)) {
    const { generation, shown, firstDrawn } = frame;
    return { ...target, generation, shown, firstDrawn, hasFailed: false };
  }
  return { ...target, generation: frame.generation + 1, hasFailed: false };
}
