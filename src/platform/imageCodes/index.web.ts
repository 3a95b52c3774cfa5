import { readAddress } from '../files/index.web';
import type { ReadImageCodes } from './types';
import { findCodes } from './zxing';

export const readImageCodes: ReadImageCodes = async (uri, formats) => findCodes(await readAddress(uri), formats);
