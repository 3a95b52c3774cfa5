import { getField } from '@/core/util/objects';
import { serializeForSync } from '@/data/records/base/stringified';
import type { Card } from '@/data/records/cards/card';
import { CustomImageModel } from '@/data/records/person/sharing';
import type { EditedCardImage, ImageCrop } from '../face/images';

/** Photos of former versions say nothing of what was cut out: all of it. */
function cropOf(image: object): ImageCrop {
  const transform = getField(serializeForSync(image, CustomImageModel.stringifyObjects), 'transform', 'object');
  const sizeIn = (source: unknown) => ({
    width: getField(source, 'width', 'number') ?? 0,
    height: getField(source, 'height', 'number') ?? 0,
  });
  if (transform?.size) return { ...transform, size: sizeIn(transform.size) };
  const whole = sizeIn(image);
  return { offset: { x: 0, y: 0 }, size: whole, image: whole, rotate: 0 };
}

interface HydratedPhoto {
  readonly result: EditedCardImage;
  /** The same for as long as the card shows this photo, whatever becomes of its links. */
  readonly key: string;
}

/** The photo that the card shows, as the picture editor takes it; null for a card with a face of its brand. */
export function hydrateCustomImageFromCard(
  card: Pick<Card, 'id' | 'useCustomImage' | 'image'> | null | undefined,
): HydratedPhoto | null {
  const { useCustomImage, image } = card ?? {};
  if (useCustomImage !== true || !image?.front) return null;
  const { id, front: uri, width, height } = image;
  const result = {
    id,
    uri,
    filename: uri.split('/').at(-1),
    originalUri: image.raw || image.original || uri,
    cropData: cropOf(image),
    isLandscape: true,
    isRegularCard: image.irregularShape !== true,
    ...(width && height && { dimensions: { width, height } }),
  };
  return { result, key: `${card?.id}:${id || uri}` };
}
