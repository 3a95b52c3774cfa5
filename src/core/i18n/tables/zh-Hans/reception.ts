import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: '收不到验证码',
    supportEmailBody: '您好：\n\n我正在登录，但一直收不到验证码。请帮帮我。',
    // Its last word stays whole when the title needs two lines.
    title: '已通过{{channel}}发送验\u2060证\u2060码',
    code: '验证码',
    codeHint: '请输入 {{length}} 位验证码',
    verify: '验证',
    resendCountdown: '{{time}} 后可重新发送',
    resendCode: '获取新验证码',
    resendVia: '需要新验证码吗？',
    smsChannel: '短信',
    whatsappChannel: 'WhatsApp',
    voiceChannel: '语音电话',
    contactSupport: '联系客服',
    termsAgreement: '继续即表示您同意',
    and: '和',
    errors: {
      invalidCodeFormat: '请输入完整的五位验证码。',
      cardProcessingError: '号码已验证，但未能打开您的卡片，请重试。',
    },
  },
  start: {
    subtitle: '用手机号码开始',
    mobile: '手机号码',
    unsure: '这个号码看起来不太对。请核对，或直接继续。',
    passkey: '使用通行密钥登录',
  },
  valueProp: {
    headline: '所有卡片，一个卡包',
    subheadline: '在喜爱的品牌攒积分、探索、购物',
    cta: '设置我的卡包',
    ctaHint: '继续填写个人资料',
  },
  values: {
    card: '卡片',
    discover: '发现',
    shopping: '购物',
  },
  profile: {
    privacy: '只有您注册了其卡片的品\u2060牌才能看到这些信息。',
    submit: '打开我的卡包',
    title: '很高兴认识您',
    description: '介绍一下自己吧。品牌会用名字称呼您，表格也会自动填好。',
  },
};
