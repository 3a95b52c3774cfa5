import type { Texts } from '../en/table';

export const passkey: Texts<'passkey'> = {
  title: '通行密钥',
  on: '已开启',
  titleDefault: '登录无需验证码',
  titleLogout: '下次登录无需验证码',
  descriptionDefault: '在此手机上设置通行密钥后，可使用{{biometric}}登录。',
  descriptionLogout: '退出前设置通行密钥，下次即可使用{{biometric}}登录。',
  setupAndLogout: '设置并退出登录',
  benefitSimpleLabel: '简单',
  benefitSimpleDesc: '无需等待验证码，也无需输入',
  benefitSecureLabel: '安全',
  benefitSecureDesc: '他人无法猜到，也无法骗走',
  benefitSpeedyLabel: '快速',
  benefitSpeedyDesc: '一秒即可登录',
  biometricGeneric: '指纹或面容',
  bannerTitle: '登录无需验证码',
  bannerMessage: '在此手机上设置通行密钥',
  bannerButton: '设置',
  remove: '要移除通行密钥吗？',
  removeMessage: '之后您需要重新使用验证码登录。',
};
