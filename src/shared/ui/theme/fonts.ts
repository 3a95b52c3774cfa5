import { logger } from '@/core/log/logger';
import { fonts } from '@/platform/fonts';
import bold from '../../../../assets/fonts/Dorurorer-Bold.ttf';
import regular from '../../../../assets/fonts/Dorurorer-Regular.ttf';
import { FONT_FAMILY } from './theme';

/** Nobody waits for them: text shows in the system's face until they are there. */
export async function loadTextFonts(): Promise<void> {
  try {
    await fonts.load([
      { family: FONT_FAMILY, weight: 'normal', source: regular },
      { family: FONT_FAMILY, weight: 'bold', source: bold },
    ]);
  } catch (cause) {
    logger('fonts').warn('Text fonts not loaded', {}, cause);
  }
}
