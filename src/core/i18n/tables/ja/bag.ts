import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = {
  gift: { packaging: 'ギフト包装', message: 'ギフトメッセージ' },
  title: 'ショッピングバッグ',
  itemAdmits_one: '{{count}} 名様',
  itemAdmits_other: '{{count}} 名様',
  insufficientStock: '在庫が足りません',
};
