import type { Texts } from '../en/table';

export const places: Texts<'places'> = {
  openingHours: { title: '營業時間' },
  at: '您在{{name}}',
  nearest: '最近的{{name}}',
  empty: { title: '新增地點', description: '到達那裡時優先顯示此卡。' },
  eta: {
    duration: '{{count}} 分鐘',
    meters: '{{value}} 公尺',
    kilometers: '{{value}} 公里',
    chooseApp: '選擇地圖 App',
    directions: '路線，{{time}}',
  },
  detail: {
    open24Hours: '24 小時營業',
    closesAt: '營業至 {{time}}',
    openNow: '營業中',
    opensAt: '{{time}} 開始營業',
    opensOn: '{{day}} {{time}} 開始營業',
    closedNow: '已打烊',
  },
};
