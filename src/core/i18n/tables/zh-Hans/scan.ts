import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: '将相机对准条码或二维码',
  notForPaying: '此码无法用于付款。',
  scanOrvikCode: '将相机对准品牌的二维码',
  scannedQrCodeTitle: '二维码',
  scannedBarcodeTitle: '条码',
  qrCodeErrorTitle: '此码无法使用',
  damagedCode: '此二维码无效，可能已损坏或过期。',
  reading: '正在读取…',
  detected: '已识别，点按即可使用。',
  undetected: '未找到条码',
  imageUndetected: '此图片中没有可识别的条码。请换一张条码更大、更清晰的图片。',
  unavailable: '相机暂时无法使用。您可以改为选择条码的图片。',
  noCamera: { title: '未找到相机', message: '您可以改为选择条码的图片。' },
  usePhoto: '选择图片',
  torchOn: '打开照明',
  torchOff: '关闭照明',
  nfcTitle: '可以扫描了',
  nfcSubtitle: '请将手机顶部靠近标签。',
  nfcError: '无法读取标签，请重试。',
  nfcOff: 'NFC 已关闭，请改为扫描二维码。',
};
