import { inBrowser } from '../host';
import type { Speak, UseSpoken } from './types';

export const useSpoken: UseSpoken = () => undefined;
export const useSpokenChange: UseSpoken = () => undefined;

/** Out of sight, and not `hidden`: then nobody would hear it either. */
const UNSEEN = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
/** A screen reader hears what comes into a region that it knows already. */
const BEFORE_SPEAKING_MS = 100;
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
  setTimeout(() => region?.replaceChildren(line), BEFORE_SPEAKING_MS);
};
