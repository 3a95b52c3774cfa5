import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: '인증 코드가 오지 않음',
    supportEmailBody: '안녕하세요.\n\n로그인하려고 하는데 인증 코드가 오지 않습니다. 도와주세요.',
    title: '{{channel}}(으)로 인증 코드를 보냈어요',
    code: '인증 코드',
    codeHint: '{{length}}자리 인증 코드를 입력하세요',
    verify: '확인',
    checking: '코드를 확인하고 있어요',
    resendCountdown: '{{time}} 후에 다시 받을 수 있어요',
    resendCode: '코드를 받지 못하셨나요?',
    resendVia: '새 코드를 받을 방법',
    smsChannel: '문자',
    whatsappChannel: 'WhatsApp',
    voiceChannel: '전화',
    contactSupport: '고객센터 문의',
    termsAgreement: '계속하면 다음에 동의하게 됩니다',
    and: '및',
    errors: {
      invalidCodeFormat: '코드 다섯 자리를 모두 입력하세요.',
    },
  },
  start: {
    prompt: '휴대폰 번호를 입력하고 시작하세요',
    mobile: '휴대폰 번호',
    country: '국가 번호',
    unsure: '번호가 올바르지 않은 것 같아요. 확인하거나 그대로 계속하세요.',
    passkey: '패스키로 로그인',
  },
  valueProp: {
    headline: '모든 카드를 하나의 지갑에',
    subheadline: '좋아하는 브랜드에서 모으고, 발견하고, 쇼핑하세요',
    cta: '내 지갑 만들기',
    ctaHint: '프로필 입력으로 이어집니다',
  },
  values: {
    card: '카드',
    discover: '발견',
    shopping: '쇼핑',
  },
  profile: {
    setupDiscoveryPart1: '만나서 반가워요',
    setupDiscoveryPart2: '어떻게 불러 드릴까요?',
    setupDiscoveryDescription: '브랜드가 이 이름으로 인사하고, 신청서도 자동으로 채워져요.',
    privacy: '카드를 등록한 브랜드만 이 정보를 볼 수 있어요.',
    submit: '내 지갑 열기',
  },
};
