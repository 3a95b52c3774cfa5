import { inBrowser } from '../host';
import type { Speak, UseSpoken } from './types';

export const useSpoken: UseSpoken = () => undefined;

/** Out of sight, and not `hidden`: then nobody would hear it either. */
const UNSEEN = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
/** A screen reader hears what comes into a region that it knows already. */
const BEFORE_SPEAKING_MS = 100;
/** Left there, it would be read once more at the end of each screen. */
const HEARD_AFTER_MS = 5000;
let region: HTMLElement | undefined;

export const speak: Speak = (words) => {
  if (!inBrowser) return;
  if (!region) {
    region = document.createElement('div');
    region.role = 'status';
    region.style.cssText = UNSEEN;
    document.body.append(region);
  }
  const line = document.createElement('p');
  line.textContent = words;
  setTimeout(() => region?.append(line), BEFORE_SPEAKING_MS);
  setTimeout(() => line.remove(), HEARD_AFTER_MS);
};
