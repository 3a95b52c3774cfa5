import type { Texts } from '../en/table';

export const passkey: Texts<'passkey'> = {
  title: 'パスキー',
  on: 'オン',
  titleDefault: 'コードなしでログイン',
  titleLogout: '次回はコードなしでログイン',
  descriptionDefault: 'このスマートフォンにパスキーを設定すると、{{biometric}}でログインできます。',
  descriptionLogout: 'ログアウト前にパスキーを設定しておくと、次回は{{biometric}}でログインできます。',
  setupAndLogout: '設定してログアウト',
  benefitSimpleLabel: 'かんたん',
  benefitSimpleDesc: 'コードを待つ必要も、入力する必要もありません',
  benefitSecureLabel: '安全',
  benefitSecureDesc: '推測されたり、だまし取られたりしません',
  benefitSpeedyLabel: 'すばやい',
  benefitSpeedyDesc: '1秒でログインできます',
  biometricGeneric: '指紋または顔認証',
  bannerTitle: 'コードなしでログイン',
  bannerMessage: 'このスマートフォンにパスキーを設定',
  bannerButton: '設定',
  remove: 'パスキーを削除しますか？',
  removeMessage: '次回からは再びコードでログインします。',
};
