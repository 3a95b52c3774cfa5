import type { Texts } from '../en/table';

export const imageEditor: Texts<'imageEditor'> = {};
