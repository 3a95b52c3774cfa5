import { logger } from '@/core/log/logger';
import { fonts } from '@/platform/fonts';
import bold from '../../../../assets/fonts/Dorurorer-Bold.ttf';
import regular from '../../../../assets/fonts/Dorurorer-Regular.ttf';
import { FONT_FAMILY } from './theme';

let loading: Promise<void> | null = null;

/** Starts loading the text faces, once. Nobody waits for it: text shows in the system's face until then. */
export function loadTextFonts(): Promise<void> {
  loading ??= fonts
    .load([
      { family: FONT_FAMILY, weight: 'normal', source: regular },
      { family: FONT_FAMILY, weight: 'bold', source: bold },
    ])
    .catch((cause: unknown) => {
      loading = null;
      logger('fonts').warn('Text fonts not loaded', {}, cause);
    });
  return loading;
}
