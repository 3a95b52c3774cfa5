import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: '请先签到',
    message: '请先扫描二维码签到。',
  },
  cardFound: {
    title: '已找到卡片',
    message: '您的卡片已恢复到卡包。',
  },
  cardHeld: {
    title: '卡片已添加',
    message: '您的卡包中已有这张卡。',
  },
  cardRefused: '无法添加卡片',
  inYourName: {
    code: '允许此码以您的名义操作吗？',
    link: '允许此链接以您的名义操作吗？',
    page: '允许此页面以您的名义操作吗？',
    read: '它想读取您在 {{name}} 的资料。请仅在信任其来源时同意。',
    change: '它想更改您在 {{name}} 的内容。请仅在信任其来源时同意。',
    trust: '请仅在信任其来源时同意。',
    prompt: '确认是您本人',
  },
  notByCodes: {
    title: '二维码和链接不能执行此操作',
    message: '只有您本人要求时，Orvik 才会执行。',
  },
  toBeScanned: {
    title: '请用 Orvik 扫描此码',
    message: '只有您在现场时才能使用。',
  },
  notYet: {
    title: '暂未开放',
    message: 'Orvik 目前还不支持此功能，后续更新将会加入。',
  },
  notFromOutside: {
    title: '无法打开',
    message: '二维码、链接和品牌页面无法打开 Orvik 的这个页面。',
  },
  failures: {
    input: '请检查您填写的内容后重试',
    context: '无法加载所需信息，请重试。',
    rule: '目前不能进行此操作',
    permission: '您没有权限进行此操作',
    network: '网络连接失败。请检查网络连接后重试。',
    system: '系统出现错误，请稍后再试。',
  },
};
