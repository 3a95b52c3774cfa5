import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: '將相機對準條碼或二維碼',
  notForPaying: '此二維碼不能用於付款。',
  scanOrvikCode: '將相機對準品牌的二維碼',
  scannedQrCodeTitle: '二維碼',
  scannedBarcodeTitle: '條碼',
  qrCodeErrorTitle: '不能使用此碼',
  damagedCode: '此二維碼無效，可能已損壞或過期。',
  reading: '正在讀取…',
  detected: '已找到條碼，按一下即可使用。',
  undetected: '找不到條碼',
  imageUndetected: '這張圖片沒有可讀取的條碼。請選擇條碼較大、較清晰的圖片。',
  unavailable: '暫時不能使用相機。你可以改為選擇條碼的圖片。',
  noCamera: { title: '找不到相機', message: '你可以改為選擇條碼的圖片。' },
  usePhoto: '選擇圖片',
  torchOn: '開啟照明',
  torchOff: '關閉照明',
  nfcTitle: '可以掃描了',
  nfcSubtitle: '請將手機頂部靠近標籤。',
  nfcError: '未能讀取標籤，請再試一次。',
  nfcOff: 'NFC 已關閉，請改為掃描二維碼。',
};
