import type { Texts } from '../en/table';

export const places: Texts<'places'> = {
  openingHours: { title: '営業時間' },
  at: '{{name}}にいます',
  nearest: '最寄りの{{name}}',
  empty: { title: '場所を追加', description: 'その場所に行くと、このカードが最初に表示されます。' },
  eta: {
    duration: '{{count}}分',
    meters: '{{value}} m',
    kilometers: '{{value}} km',
    chooseApp: '経路を開くアプリ',
    directions: '経路、{{time}}',
  },
  detail: {
    open24Hours: '24時間営業',
    closesAt: '{{time}}まで営業',
    openNow: '営業中',
    opensAt: '{{time}}に開店',
    opensOn: '{{day}} {{time}}に開店',
    closedNow: '営業時間外',
  },
};
