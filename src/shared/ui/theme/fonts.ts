import { logger } from '@/core/log/logger';
import { fonts } from '@/platform/fonts';
import { FONTS } from './fontFiles';
import { FONT_FAMILY } from './theme';

/** Nobody waits for them: text shows in the system's face until they are there. */
export async function loadTextFonts(): Promise<void> {
  try {
    await fonts.load([
      { family: FONT_FAMILY, weight: 'normal', source: FONTS.DORURORER },
      { family: FONT_FAMILY, weight: 'bold', source: FONTS.DORURORER_BOLD },
    ]);
  } catch (cause) {
    logger('fonts').warn('Text fonts not loaded', {}, cause);
  }
}
