import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '今すぐチャージ' },
  success: {
    doorUnlocked: 'ドアが開きました',
    takeWhatYouNeed: '必要なものをお取りください。お支払いは取った分だけです。',
  },
};
