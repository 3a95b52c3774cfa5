import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '今すぐチャージ' },
  auth: {
    grabAndGo: '取るだけでお買い物',
    onlyPayForWhatYouTake: 'お支払いは取った分だけです',
    authorizeNowPayLater: '今は承認だけ、お支払いはドアが閉まってからです',
    held: 'ドアが閉まるまで、最大{{amount}}を仮押さえします。',
    addPaymentMethod: 'カードを追加するとドアが開きます',
    opening: 'ドアを開けています',
    slow: 'いつもより時間がかかっています。ここで離れるとドアは開かず、料金もかかりません。',
  },
  success: {
    doorUnlocked: 'ドアが開きました',
    takeWhatYouNeed: '必要なものをお取りください。お支払いは取った分だけです。',
  },
  error: {
    topUpRequired: 'ドアを開けるにはチャージが必要です',
    machineInUse: 'ほかの方が使用中です',
    machineUnavailable: 'この機械は現在使えません',
    networkError: '接続がありません',
    serviceError: '機械につながりません',
    authorizationFailed: 'ドアは開きませんでした',
    addAmountToContinue: '続けるにはあと{{amount}}チャージしてください。',
    checkConnection: '接続を確認して、もう一度お試しください。',
  },
  network: { restored: '接続が戻りました', readyToContinue: 'ドアを開けられます。' },
};
