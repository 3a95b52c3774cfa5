import type { Texts } from '../en/table';

export const place: Texts<'place'> = {
  '24hr': '24時間営業',
  hours: '営業時間',
};
