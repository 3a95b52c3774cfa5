import { hasUriScheme } from '@/core/util/url';

export interface ImageLink {
  readonly uri: string | null | undefined;
  readonly headers?: Readonly<Record<string, string>>;
  /** The stored picture behind a signed link, which makes the link renewable. */
  readonly imageId?: string;
}

/** A shipped picture or a link. */
export type ImageSource = number | ImageLink;
export type MaybeImageSource = ImageSource | null | undefined;

/** In a browser a shipped picture is no number but its address and size. */
export const isShipped = (source: MaybeImageSource): source is number =>
  typeof source === 'number' || (typeof source === 'object' && source !== null && 'width' in source);

export const linkOf = (source: MaybeImageSource): ImageLink | undefined =>
  isShipped(source) ? undefined : (source ?? undefined);

export function isUsable(source: MaybeImageSource): source is ImageSource {
  const uri = linkOf(source)?.uri;
  return isShipped(source) || (uri ? hasUriScheme(uri) : false);
}
