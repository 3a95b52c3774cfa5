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
};
