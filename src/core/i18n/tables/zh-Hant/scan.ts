import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: '將相機對準條碼或 QR Code',
  notForPaying: '此 QR Code 無法用於付款。',
  scanOrvikCode: '將相機對準品牌的 QR Code',
  scannedQrCodeTitle: 'QR Code',
  scannedBarcodeTitle: '條碼',
  qrCodeErrorTitle: '無法使用此 QR Code',
  damagedCode: '這個 QR Code 無效，可能已損壞或過期。',
  reading: '正在讀取條碼…',
  detected: '已找到條碼，點一下即可使用。',
  undetected: '找不到條碼',
  imageUndetected: '這張圖片中沒有可讀取的條碼。請換一張條碼更大、更清晰的圖片。',
  unavailable: '目前無法使用相機。你可以改為選擇條碼的圖片。',
  noCamera: { title: '找不到相機', message: '你可以改為選擇條碼的圖片。' },
  usePhoto: '選擇圖片',
  torchOn: '開啟照明',
  torchOff: '關閉照明',
  nfcTitle: '可以掃描了',
  nfcSubtitle: '請將手機頂部靠近標籤。',
  nfcError: '無法讀取標籤，請再試一次。',
  nfcOff: 'NFC 已關閉，請改為掃描 QR Code。',
};
