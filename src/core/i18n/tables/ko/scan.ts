import type { Texts } from '../en/table';

export const scan: Texts<'scan'> = {
  description: '카메라를 코드에 맞춰 주세요',
  notForPaying: '이 코드로는 결제할 수 없어요.',
  scanOrvikCode: '카메라를 브랜드의 코드에 맞춰 주세요',
  scannedQrCodeTitle: 'QR 코드',
  scannedBarcodeTitle: '바코드',
  qrCodeErrorTitle: '사용할 수 없는 코드예요',
  damagedCode: '유효하지 않은 코드예요. 손상되었거나 오래된 코드일 수 있어요.',
  reading: '코드를 읽는 중이에요…',
  detected: '코드를 찾았어요. 사용하려면 탭해 주세요.',
  undetected: '코드를 찾지 못했어요',
  imageUndetected: '이 사진에는 읽을 수 있는 코드가 없어요. 코드가 더 크고 선명한 사진으로 다시 시도해 주세요.',
  unavailable: '지금은 카메라를 사용할 수 없어요. 대신 코드 사진을 선택할 수 있어요.',
  noCamera: { title: '카메라가 없어요', message: '대신 코드 사진을 선택할 수 있어요.' },
  usePhoto: '사진 선택',
  torchOn: '조명 켜기',
  torchOff: '조명 끄기',
  nfcTitle: '스캔할 준비가 됐어요',
  nfcSubtitle: '휴대폰 위쪽을 태그에 가까이 대 주세요.',
  nfcError: '태그를 읽지 못했어요. 다시 시도해 주세요.',
  nfcOff: 'NFC가 꺼져 있어요. 대신 코드를 스캔해 주세요.',
};
