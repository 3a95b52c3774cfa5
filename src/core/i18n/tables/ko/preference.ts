import type { Texts } from '../en/table';

export const preference: Texts<'preference'> = {
  bioAuth: '지문이나 얼굴로 잠금 해제',
};
