import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: '인증번호가 오지 않음',
    supportEmailBody: '안녕하세요.\n\n로그인하려고 하는데 인증번호가 오지 않아요. 도와주세요.',
    title: '{{channel}} 인증번호를 보냈어요',
    code: '인증번호',
    codeHint: '인증번호 {{length}}자리를 입력해 주세요',
    verify: '확인',
    resendCountdown: '{{time}} 후에 다시 받을 수 있어요',
    resendCode: '새 코드 받기',
    resendVia: '새 코드가 필요하세요?',
    smsChannel: '문자',
    whatsappChannel: 'WhatsApp',
    voiceChannel: '전화',
    contactSupport: '고객센터 문의',
    termsAgreement: '계속하면 다음에 동의하게 돼요:',
    and: '및',
    errors: {
      invalidCodeFormat: '인증번호 다섯 자리를 모두 입력해 주세요.',
      cardProcessingError: '번호는 확인됐지만 카드를 열지 못했어요. 다시 시도해 주세요.',
    },
  },
  start: {
    subtitle: '휴대폰 번호로 시작하세요',
    mobile: '휴대폰 번호',
    unsure: '번호가 올바르지 않은 것 같아요. 확인하거나 그대로 계속해 주세요.',
    passkey: '패스키로 로그인',
  },
  valueProp: {
    headline: '모든 카드를 하나의 지갑에',
    subheadline: '좋아하는 브랜드에서 모으고, 발견하고, 쇼핑해요',
    cta: '내 지갑 만들기',
    ctaHint: '프로필 입력으로 이어져요',
  },
  values: {
    card: '카드',
    discover: '둘러보기',
    shopping: '쇼핑',
  },
  profile: {
    privacy: '카드를 등록한 브랜드만 이 정보를 볼 수 있어요.',
    submit: '내 지갑 열기',
    title: '만나서 반가워요',
    description: '어떤 분인지 알려 주세요. 브랜드가 이름으로 맞이하고, 신청서도 자동으로 채워져요.',
  },
};
