/** What stands for a sender without a logo: a letter, on a colour that a name has for good. */
import { hslToHex } from '@/shared/ui/theme/colors';

const NAMELESS = '#007AFF';

export function stringToColor(name: string | null | undefined): string {
  const text = name?.trim();
  if (!text) return NAMELESS;
  let hash = 0;
  for (let index = 0; index < text.length; index += 1) hash = text.charCodeAt(index) + ((hash << 5) - hash);
  return hslToHex(((hash % 360) + 360) % 360, 0.65, 0.45);
}

export const getFirstLetter = (name: string | null | undefined): string => [...(name ?? '')][0]?.toUpperCase() ?? '?';
