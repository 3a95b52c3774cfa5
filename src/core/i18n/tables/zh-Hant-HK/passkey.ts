import type { Texts } from '../en/table';

export const passkey: Texts<'passkey'> = {
  title: '通行密鑰',
  on: '已開啟',
  titleDefault: '登入無需驗證碼',
  titleLogout: '下次登入無需驗證碼',
  descriptionDefault: '在此手機設定通行密鑰後，即可使用{{biometric}}登入。',
  descriptionLogout: '登出前設定通行密鑰，下次便可使用{{biometric}}登入。',
  setupAndLogout: '設定並登出',
  benefitSimpleLabel: '簡單',
  benefitSimpleDesc: '無需等待驗證碼，亦無需輸入',
  benefitSecureLabel: '安全',
  benefitSecureDesc: '他人無法猜到，亦無法騙取',
  benefitSpeedyLabel: '快速',
  benefitSpeedyDesc: '一秒即可登入',
  biometricGeneric: '指紋或面容',
  bannerTitle: '登入無需驗證碼',
  bannerMessage: '在此手機設定通行密鑰',
  bannerButton: '設定',
  remove: '要移除通行密鑰嗎？',
  removeMessage: '之後你需要重新使用驗證碼登入。',
};
