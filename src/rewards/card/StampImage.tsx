import { useState } from 'react';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';

interface StampImageProps {
  /** The brand's stamp, and what takes its place when it can't be had. */
  readonly pictures: ReadonlyArray<string | null | undefined>;
  readonly size: number;
  /** Of the sign that stands there when none can be had. */
  readonly color: string;
  readonly isEarned: boolean;
}

export function StampImage({ pictures, size, color, isEarned }: StampImageProps) {
  const [failed, setFailed] = useState<readonly string[]>([]);
  const uri = pictures.find((picture) => picture && !failed.includes(picture));
  const opacity = isEarned ? 1 : 0.55;
  if (!uri) {
    const style = { opacity };
    return (
      <OrvikIcon
        name="local_cafe"
        type="material"
        size={size * 0.6}
        color={color}
        allowFontScaling={false}
        style={style}
      />
    );
  }
  return (
    <CachedImage
      key={uri}
      source={{ uri }}
      placeholder={null}
      cacheProfile="immutable"
      resizeMode="contain"
      style={{ width: size, height: size, borderRadius: size / 2, opacity }}
      onError={() => setFailed((known) => [...known, uri])}
    />
  );
}
