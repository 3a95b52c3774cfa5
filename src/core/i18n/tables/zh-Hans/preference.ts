import type { Texts } from '../en/table';

export const preference: Texts<'preference'> = {
  bioAuth: '使用指纹或面容解锁',
};
