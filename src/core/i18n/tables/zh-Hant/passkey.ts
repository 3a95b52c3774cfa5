import type { Texts } from '../en/table';

export const passkey: Texts<'passkey'> = {
  title: '密碼金鑰',
  on: '已開啟',
  titleDefault: '登入免驗證碼',
  titleLogout: '下次登入免驗證碼',
  descriptionDefault: '在這支手機上設定密碼金鑰後，即可使用{{biometric}}登入。',
  descriptionLogout: '登出前先設定密碼金鑰，下次就能使用{{biometric}}登入。',
  setupAndLogout: '設定並登出',
  benefitSimpleLabel: '簡單',
  benefitSimpleDesc: '不必等驗證碼，也不必輸入',
  benefitSecureLabel: '安全',
  benefitSecureDesc: '別人猜不到，也騙不走',
  benefitSpeedyLabel: '快速',
  benefitSpeedyDesc: '一秒就能登入',
  biometricGeneric: '指紋或臉部辨識',
  bannerTitle: '登入免驗證碼',
  bannerMessage: '在這支手機上設定密碼金鑰',
  bannerButton: '設定',
  remove: '要移除密碼金鑰嗎？',
  removeMessage: '之後你需要重新使用驗證碼登入。',
};
