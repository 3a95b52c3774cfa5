import type { Texts } from '../en/table';

export const ticket: Texts<'ticket'> = {
  screen: {
    title: '티켓',
  },
  list: {
    upcoming: '예정',
    past: '지난 티켓',
  },
  time: {
    checkedIn: '체크인 완료',
    now: '진행 중',
    transferred: '선물함',
  },
  checkIn: {
    scanHint: '입구의 코드를 스캔해 주세요',
    tagHint: '휴대폰 위쪽을 입구의 태그에 가까이 대 주세요. 인쇄된 코드만 있으면 지갑에서 스캔해 주세요.',
    failed: '체크인하지 못했어요. 다시 시도해 주세요.',
  },
  calendarFailed: '티켓을 캘린더에 추가하지 못했어요.',
  a11y: {
    calendar: '캘린더에 추가',
    share: '티켓 선물하기',
    expand: '티켓 {{total}}장 모두 보기',
    collapse: '티켓 다시 모으기',
    directions: '{{address}} 길찾기',
  },
  front: {
    date: '날짜',
    time: '시간',
    venue: '장소',
    admits: '남은 입장',
    venueTime: '{{time}} ({{place}} 시간)',
  },
  fields: {
    admit: '입장 인원',
    hall: '관',
    row: '열',
    seat: '좌석',
    gate: '게이트',
    section: '구역',
    table: '테이블',
    level: '층',
    holder: '소지자',
  },
};
