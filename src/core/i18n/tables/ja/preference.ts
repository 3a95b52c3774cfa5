import type { Texts } from '../en/table';

export const preference: Texts<'preference'> = {
  bioAuth: '指紋または顔でロックを解除',
};
