import type { Texts } from '../en/table';

export const preference: Texts<'preference'> = {
  bioAuth: '以指紋或臉部解鎖',
};
