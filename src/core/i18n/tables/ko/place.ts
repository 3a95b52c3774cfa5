import type { Texts } from '../en/table';

export const place: Texts<'place'> = {
  '24hr': '24시간 영업',
  hours: '영업시간',
};
