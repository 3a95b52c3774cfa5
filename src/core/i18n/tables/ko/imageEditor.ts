import type { Texts } from '../en/table';

export const imageEditor: Texts<'imageEditor'> = {
  reset: '처음부터 다시 하기',
  turn: '회전',
  changeShape: '모양 바꾸기',
  keepShape: '모양 유지하기',
  takeAgain: '다시 찍기',
  chooseAgain: '다른 사진 선택',
  take: '사진 찍기',
  flashOn: '플래시 켜기',
  flashOff: '플래시 끄기',
  otherCamera: '카메라 전환',
};
