import type { Texts } from '../en/table';

export const places: Texts<'places'> = {
  openingHours: { title: '营业时间' },
  at: '您在{{name}}',
  nearest: '最近的{{name}}',
  empty: { title: '添加地点', description: '到达那里时优先显示此卡。' },
  eta: {
    duration: '{{count}} 分钟',
    meters: '{{value}} 米',
    kilometers: '{{value}} 公里',
    chooseApp: '选择地图应用',
    directions: '路线，{{time}}',
  },
  detail: {
    open24Hours: '24 小时营业',
    closesAt: '营业至 {{time}}',
    openNow: '营业中',
    opensAt: '{{time}} 开始营业',
    opensOn: '{{day}} {{time}} 开始营业',
    closedNow: '已打烊',
  },
};
