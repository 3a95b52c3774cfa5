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
};
