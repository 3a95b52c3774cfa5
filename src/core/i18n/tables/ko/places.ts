import type { Texts } from '../en/table';

export const places: Texts<'places'> = {
  openingHours: { title: '영업시간' },
  at: '{{name}}에 있어요',
  nearest: '가장 가까운 {{name}}',
  empty: { title: '장소 추가', description: '그곳에 가면 이 카드가 가장 먼저 보여요.' },
  eta: {
    duration: '{{count}}분',
    meters: '{{value}} m',
    kilometers: '{{value}} km',
    chooseApp: '길찾기 앱 선택',
    directions: '길찾기, {{time}}',
  },
  detail: {
    open24Hours: '24시간 영업',
    closesAt: '{{time}}까지 영업',
    openNow: '영업 중',
    opensAt: '{{time}}에 영업 시작',
    opensOn: '{{day}} {{time}}에 영업 시작',
    closedNow: '영업 종료',
  },
};
