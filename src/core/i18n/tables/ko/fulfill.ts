import type { Texts } from '../en/table';

export const fulfill: Texts<'fulfill'> = {
  instructions: '요청 사항',
};
