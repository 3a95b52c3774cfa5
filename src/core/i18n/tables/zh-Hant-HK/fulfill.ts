import type { Texts } from '../en/table';

export const fulfill: Texts<'fulfill'> = {
  instructions: '特別指示',
};
