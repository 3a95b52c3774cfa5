import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: '確認コードが届かない',
    supportEmailBody:
      'お世話になっております。\n\nログインしようとしていますが、確認コードが届きません。ご対応をお願いします。',
    title: '{{channel}}で確認コードを送信しました',
    code: '確認コード',
    codeHint: '{{length}}桁の確認コードを入力してください',
    verify: '確認する',
    resendCountdown: '{{time}}後に再送信できます',
    resendCode: '新しいコードを受け取る',
    resendVia: '新しいコードが必要ですか？',
    smsChannel: 'SMS',
    whatsappChannel: 'WhatsApp',
    voiceChannel: '電話',
    contactSupport: 'サポートに連絡',
    termsAgreement: '続行すると、次に同意したことになります：',
    and: 'と',
    errors: {
      invalidCodeFormat: 'コードの5桁をすべて入力してください。',
      cardProcessingError: '番号は確認できましたが、カードを開けませんでした。もう一度お試しください。',
    },
  },
  start: {
    subtitle: '携帯電話番号ではじめましょう',
    mobile: '携帯電話番号',
    unsure: '番号に誤りがあるかもしれません。確認するか、そのまま続けてください。',
    passkey: 'パスキーでログイン',
  },
  valueProp: {
    headline: 'すべてのカードをひとつに',
    subheadline: '好きなブランドで、貯める・見つける・買う',
    cta: 'ウォレットを設定',
    ctaHint: 'プロフィールの入力に進みます',
  },
  values: {
    card: 'カード',
    discover: '見つける',
    shopping: '買い物',
  },
  profile: {
    privacy: 'カードを登録したブランドにのみ共有されます。',
    submit: 'ウォレットを開く',
    title: 'はじめまして',
    description: 'あなたのことを教えてください。ブランドがお名前でお迎えし、申込フォームも自動で入力されます。',
  },
};
