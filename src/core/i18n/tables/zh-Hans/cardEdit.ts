import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '复制卡号',
  copyBarcode: '复制条码',
  cardNumberInvalid: '这似乎不是该品牌的卡号',
  barcode: '条码',
  imageSelector: { yourPhoto: '您的照片', page: '第 {{number}} 张图片，共 {{total}} 张' },
  discardDialog: {
    titleManaged: '以后再完成？',
    messageManaged: '您在这里填写的内容不会保留。',
    buttonKeepEditing: '继续填写',
    buttonLater: '以后再说',
    titleUnmanaged: '放弃更改？',
    messageUnmanaged: '您在此填写的内容将不会保留。',
    buttonDiscard: '放弃',
  },
  form: {
    welcomeGift: '迎新礼',
    welcomeGiftMessage: '今天加入，即可获得 %offer%',
    usingOrvikProfile: '已用您的 Orvik 资料填写',
  },
  fallbackTitle: '编辑卡片',
  addPhoto: '使用您自己的照片',
  buttonSaveAnyway: '仍然保存',
  errors: {
    cardIdRequired: '未选择卡片。',
    cardNotFound: '此卡片已不在您的卡包中。',
    masterNotFound: '目前找不到此卡片所属的品牌。',
    noFormDefinition: '此卡片没有需要填写的内容。',
  },
  deleteDialog: {
    message: '卡片及您为其填写的所有内容将从卡包中移除。',
    messageWithBalance: '此卡片还有余额 {{amount}}，将随卡片一起从卡包中移除。',
    confirm: '删除',
  },
  duplicateDialog: {
    title: '您已有此卡片',
    message: '“{{cardName}}”的{{identifier}}相同。要更新该卡片吗？',
    identifierBarcode: '条码',
    identifierNumber: '卡号',
    buttonMerge: '更新该卡片',
    buttonAddAnyway: '仍然添加',
  },
  barcodeMissingWarning: {
    title: '要添加条码吗？',
    message: '收银台读取的是条码而不是卡号。扫描卡片上的条码以便随时使用。',
    buttonScan: '扫描',
  },
  noCardNumber: { title: '不填写卡号就保存？', message: '没有卡号或条码，结账时就无法出示。' },
  updateNotice: {
    message_one: '{{count}} 张卡片也已更新',
    message_other: '{{count}} 张卡片也已更新',
    partialMessage: '{{total}} 张卡片中已更新 {{success}} 张',
  },
};
