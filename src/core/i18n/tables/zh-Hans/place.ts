import type { Texts } from '../en/table';

export const place: Texts<'place'> = {
  '24hr': '24 小时营业',
  hours: '营业时间',
};
