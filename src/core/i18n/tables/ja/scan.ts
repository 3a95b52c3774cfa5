import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: 'カメラをコードに向けてください',
  notForPaying: 'このコードでは支払えません。',
  scanOrvikCode: 'カメラをブランドのコードに向けてください',
  scannedQrCodeTitle: 'QRコード',
  scannedBarcodeTitle: 'バーコード',
  qrCodeErrorTitle: 'このコードは使えません',
  damagedCode: 'このコードは無効です。破損しているか、古くなっている可能性があります。',
  reading: 'コードを読み取っています…',
  detected: 'コードが見つかりました。タップして使います。',
  undetected: 'コードが見つかりません',
  imageUndetected: 'この画像には読み取れるコードがありません。コードが大きく鮮明に写った画像をお試しください。',
  unavailable: '現在カメラを使えません。代わりにコードの画像を選べます。',
  noCamera: { title: 'カメラが見つかりません', message: '代わりにコードの画像を選べます。' },
  usePhoto: '画像を選ぶ',
  torchOn: 'ライトをつける',
  torchOff: 'ライトを消す',
  nfcTitle: '読み取りの準備ができました',
  nfcSubtitle: 'スマートフォンの上部をタグに近づけてください。',
  nfcError: 'タグを読み取れませんでした。もう一度お試しください。',
  nfcOff: 'NFCがオフです。代わりにコードを読み取ってください。',
};
