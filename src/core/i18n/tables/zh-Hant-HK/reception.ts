import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: '收不到驗證碼',
    supportEmailBody: '你好：\n\n我正在登入，但一直收不到驗證碼，請協助我。',
    // Its last word stays whole when the title needs two lines.
    title: '已透過{{channel}}傳送驗\u2060證\u2060碼',
    code: '驗證碼',
    codeHint: '請輸入 {{length}} 位數字驗證碼',
    verify: '驗證',
    resendCountdown: '{{time}} 後可重新傳送',
    resendCode: '取得新驗證碼',
    resendVia: '需要新驗證碼？',
    smsChannel: '短訊',
    whatsappChannel: 'WhatsApp',
    voiceChannel: '語音電話',
    contactSupport: '聯絡客戶服務',
    termsAgreement: '繼續即表示你同意',
    and: '及',
    errors: {
      invalidCodeFormat: '請輸入完整的五位數字驗證碼。',
      cardProcessingError: '號碼已驗證，但無法開啟你的卡片，請再試一次。',
    },
  },
  start: {
    subtitle: '用手機號碼開始',
    mobile: '手機號碼',
    unsure: '這個號碼似乎不正確。請核對，或直接繼續。',
    passkey: '以通行密鑰登入',
  },
  valueProp: {
    headline: '所有卡片，一個卡包',
    subheadline: '在喜愛的品牌儲分、探索、購物',
    cta: '設定我的卡包',
    ctaHint: '繼續填寫個人資料',
  },
  values: {
    card: '卡片',
    discover: '探索',
    shopping: '購物',
  },
  profile: {
    privacy: '只有你登記了卡片的品\u2060牌才能看到這些資料。',
    submit: '開啟我的卡包',
    title: '很高興認識你',
    description: '介紹一下自己吧。品牌會用名字稱呼你，表格也會自動填好。',
  },
};
