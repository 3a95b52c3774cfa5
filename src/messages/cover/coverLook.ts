/** How large a cover is and what lies below it, as its brand has set it. */
import { getField, getText } from '@/core/util/objects';
import type { Message } from '@/data/records/message';
import type { ColorMode } from '@/shared/ui/theme/colors';
import { readPageSource } from '../pages/pageSource';

const LEAST_HEIGHT = 200;

interface CoverLook {
  readonly height: number;
  readonly ground: string | undefined;
  /** Of the words below the cover. */
  readonly footerGround: string | undefined;
}

export function coverLookOf(message: Message, width: number, mode: ColorMode): CoverLook {
  const { param } = readPageSource(message, 'cover') ?? {};
  const [wide = 0, high = 0] = ['width', 'height'].map((side) => getField(param, `dimension.${side}`, 'number'));
  const height = wide > 0 && high > 0 ? Math.round((width * high) / wide) : LEAST_HEIGHT;
  const body = readPageSource(message, 'body')?.param ?? param;
  return {
    height: Math.max(LEAST_HEIGHT, height),
    ground: getText(param, `style.${mode}.background`),
    footerGround: getText(body, 'styles.backgroundColor') || undefined,
  };
}
