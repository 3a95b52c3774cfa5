import type { Texts } from '../en/table';

export const passkey: Texts<'passkey'> = {
  title: '패스키',
  on: '켜짐',
  titleDefault: '인증번호 없이 로그인',
  titleLogout: '다음에는 인증번호 없이 로그인',
  descriptionDefault: '이 휴대폰에 패스키를 설정하면 {{biometric}}(으)로 로그인할 수 있어요.',
  descriptionLogout: '로그아웃하기 전에 패스키를 설정하면 다음에는 {{biometric}}(으)로 로그인할 수 있어요.',
  setupAndLogout: '설정하고 로그아웃',
  benefitSimpleLabel: '간편해요',
  benefitSimpleDesc: '인증번호를 기다리거나 입력할 필요가 없어요',
  benefitSecureLabel: '안전해요',
  benefitSecureDesc: '추측하거나 속여서 빼낼 수 없어요',
  benefitSpeedyLabel: '빨라요',
  benefitSpeedyDesc: '1초면 로그인돼요',
  biometricGeneric: '지문 또는 얼굴 인식',
  bannerTitle: '인증번호 없이 로그인',
  bannerMessage: '이 휴대폰에 패스키 설정하기',
  bannerButton: '설정',
  remove: '패스키를 삭제할까요?',
  removeMessage: '다음부터는 다시 인증번호로 로그인해요.',
};
