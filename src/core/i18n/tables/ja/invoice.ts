import type { Texts } from '../en/table';

export const invoice: Texts<'invoice'> = {
  reminderMessage: '領収書にお客様の情報を記載しますか？',
  reminderSkip: 'なしで続ける',
};
