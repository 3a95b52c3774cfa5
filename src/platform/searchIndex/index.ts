import { phoneSearch } from '../nativeModules';
import type { SearchIndex } from './types';

/** Android has none for apps. */
export const searchIndex: SearchIndex | null = phoneSearch;
