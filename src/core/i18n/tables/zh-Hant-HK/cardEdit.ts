import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '複製卡號',
  copyBarcode: '複製條碼',
  cardNumberInvalid: '這看來不是該品牌的卡號',
  barcode: '條碼',
  imageSelector: { yourPhoto: '你的相片', page: '第 {{number}} 張圖片，共 {{total}} 張' },
  discardDialog: {
    titleManaged: '稍後再完成？',
    messageManaged: '你在這裏填寫的內容不會保留。',
    buttonKeepEditing: '繼續填寫',
    buttonLater: '稍後再說',
    titleUnmanaged: '要捨棄變更嗎？',
    messageUnmanaged: '你在此填寫的內容將不會保留。',
    buttonDiscard: '捨棄',
  },
  form: {
    welcomeGift: '迎新禮',
    welcomeGiftMessage: '今日加入，即可獲得 %offer%',
    usingOrvikProfile: '已用你的 Orvik 資料填寫',
  },
  fallbackTitle: '編輯卡片',
  addPhoto: '使用你自己的相片',
  buttonSaveAnyway: '仍要儲存',
  errors: {
    cardIdRequired: '尚未選擇卡片。',
    cardNotFound: '此卡片已不在你的卡包中。',
    masterNotFound: '目前找不到此卡片所屬的品牌。',
    noFormDefinition: '此卡片沒有需要填寫的內容。',
  },
  deleteDialog: {
    message: '卡片及你為其填寫的所有內容將從卡包中移除。',
    messageWithBalance: '此卡片尚有餘額 {{amount}}，將隨卡片一併從卡包中移除。',
    confirm: '刪除',
  },
  duplicateDialog: {
    title: '你已有此卡片',
    message: '「{{cardName}}」的{{identifier}}相同。要更新該卡片嗎？',
    identifierBarcode: '條碼',
    identifierNumber: '卡號',
    buttonMerge: '更新該卡片',
    buttonAddAnyway: '仍要新增',
  },
  barcodeMissingWarning: {
    title: '要加入條碼嗎？',
    message: '收銀處讀取的是條碼而不是卡號。掃描卡片上的條碼以便隨時使用。',
    buttonScan: '掃描',
  },
  noCardNumber: { title: '不填卡號就儲存？', message: '沒有卡號或條碼，付款時就無法出示。' },
  updateNotice: {
    message_one: '{{count}} 張卡片亦已更新',
    message_other: '{{count}} 張卡片亦已更新',
    partialMessage: '{{total}} 張卡片中已更新 {{success}} 張',
  },
};
