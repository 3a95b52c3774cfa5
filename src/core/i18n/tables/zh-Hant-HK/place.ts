import type { Texts } from '../en/table';

export const place: Texts<'place'> = {
  '24hr': '24 小時營業',
  hours: '營業時間',
};
