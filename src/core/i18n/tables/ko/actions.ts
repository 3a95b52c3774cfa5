import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: '먼저 체크인해 주세요',
    message: 'QR 코드를 스캔해 먼저 체크인해 주세요.',
  },
  cardFound: {
    title: '카드를 찾았어요',
    message: '카드를 지갑에 다시 넣었어요.',
  },
  cardHeld: {
    title: '이미 추가한 카드예요',
    message: '지갑에 이미 있는 카드예요.',
  },
  cardRefused: '카드를 추가할 수 없어요',
  inYourName: {
    trust: '출처를 믿을 수 있을 때만 허용해 주세요.',
    prompt: '본인 확인',
  },
  questions: {
    there: {
      title: '지금 {{place}}에 계신가요?',
      message: '{{brand}}에 알려져요.',
      spot: '주문이 전달되는 곳: “{{spot}}”',
    },
    shift: {
      begin: '{{place}}에서 근무를 시작할까요?',
      end: '{{place}} 근무를 마칠까요?',
      message: '{{brand}}에서 시간을 기록해요.',
    },
    order: {
      title: '주문을 장바구니에 불러올까요?',
      message: '내용은 {{brand}}에서 정해요. 아직 결제되지 않아요.',
    },
    offer: {
      title: '“{{offer}}” 혜택을 지금 사용할까요?',
      message: '{{brand}}에서 사용한 것으로 처리되며 되돌릴 수 없어요.',
    },
    act: {
      code: '이 코드가 {{brand}}에서 나를 대신하도록 허용할까요?',
      link: '이 링크가 {{brand}}에서 나를 대신하도록 허용할까요?',
      notification: '이 알림이 {{brand}}에서 나를 대신하도록 허용할까요?',
      page: '이 페이지가 {{brand}}에서 나를 대신하도록 허용할까요?',
      message: '내 이름으로 {{host}}에 요청을 보내요. 그 결과는 Orvik이 알 수 없어요.',
    },
    leave: {
      title: 'Orvik에서 나갈까요?',
      code: '이 코드는 다른 앱을 열어요: {{address}}',
      link: '이 링크는 다른 앱을 열어요: {{address}}',
      notification: '이 알림은 다른 앱을 열어요: {{address}}',
      page: '이 페이지는 다른 앱을 열어요: {{address}}',
    },
    copy: '이 텍스트를 복사할까요?',
    give: '복사한 내용을 {{brand}}에 전달할까요?',
    calendar: '“{{title}}” 일정을 캘린더에 추가할까요?',
    tag: {
      write: { title: '이 태그에 쓸까요?', message: '지금 있는 내용 대신 “{{text}}” 텍스트가 저장돼요.' },
      lock: {
        title: '이 태그를 잠글까요?',
        message: '비밀번호는 {{brand}}만 알아요. 비밀번호가 없으면 아무도 태그를 바꿀 수 없어요.',
      },
      unlock: { title: '이 태그의 잠금을 풀까요?', message: '그 뒤에는 누구나 바꿀 수 있어요.' },
    },
    quote: '“{{text}}”',
  },
  saidBy: {
    code: 'Orvik이 아니라 코드에 담긴 내용이에요',
    link: 'Orvik이 아니라 링크에 담긴 내용이에요',
    notification: 'Orvik이 아니라 알림에 담긴 내용이에요',
    page: 'Orvik이 아니라 웹페이지의 내용이에요',
  },
  unknownPage: '웹페이지',
  identify: '{{brand}}에서 본인인지 확인하려고 해요',
  notByCodes: {
    title: '코드나 링크로는 할 수 없어요',
    message: '직접 요청하신 경우에만 Orvik이 이 작업을 해요.',
  },
  notByNotifications: '알림으로는 할 수 없어요',
  toBeScanned: {
    title: '이 코드를 Orvik으로 스캔하세요',
    message: '코드 앞에 계실 때만 사용할 수 있어요.',
  },
  notYet: {
    title: '아직 사용할 수 없어요',
    message: 'Orvik에서 아직 지원하지 않는 기능이에요. 업데이트로 곧 찾아올게요.',
  },
  notFromOutside: {
    title: '열 수 없어요',
    message: 'Orvik의 이 화면은 앱에서 직접 열어 주세요.',
  },
  failures: {
    input: '입력한 내용을 확인하고 다시 시도해 주세요',
    context: '필요한 정보를 불러오지 못했어요. 다시 시도해 주세요.',
    rule: '지금은 할 수 없는 작업이에요',
    permission: '이 작업을 할 수 있는 권한이 없어요',
    network: '네트워크에 연결하지 못했어요. 연결을 확인하고 다시 시도해 주세요.',
    system: '시스템에 문제가 생겼어요. 나중에 다시 시도해 주세요.',
  },
};
