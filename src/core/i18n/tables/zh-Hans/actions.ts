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
    trust: '请仅在信任其来源时同意。',
    prompt: '确认是您本人',
  },
  questions: {
    there: {
      title: '您在{{place}}吗？',
      message: '{{brand}}会得知此事。',
      spot: '您的订单会送到“{{spot}}”。',
    },
    shift: {
      begin: '要在{{place}}开始上班吗？',
      end: '要在{{place}}下班吗？',
      message: '{{brand}}会记录时间。',
    },
    order: {
      title: '要将订单载入购物袋吗？',
      message: '内容由{{brand}}决定。您暂时无需付款。',
    },
    offer: {
      title: '现在使用“{{offer}}”吗？',
      message: '它会在{{brand}}记为已使用，且无法撤销。',
    },
    act: {
      code: '允许此码在{{brand}}代您操作吗？',
      link: '允许此链接在{{brand}}代您操作吗？',
      notification: '允许此通知在{{brand}}代您操作吗？',
      page: '允许此页面在{{brand}}代您操作吗？',
      message: '它会以您的名义向{{host}}发送请求。Orvik 无法得知结果如何。',
    },
    leave: {
      title: '要离开 Orvik 吗？',
      code: '此码会打开其他应用：{{address}}',
      link: '此链接会打开其他应用：{{address}}',
      notification: '此通知会打开其他应用：{{address}}',
      page: '此页面会打开其他应用：{{address}}',
    },
    copy: '复制这段文字吗？',
    give: '要将您复制的内容交给{{brand}}吗？',
    calendar: '将“{{title}}”添加到日历吗？',
    tag: {
      write: { title: '写入此标签吗？', message: '“{{text}}”会取代标签上的内容。' },
      lock: {
        title: '锁定此标签吗？',
        message: '只有{{brand}}知道密码。没有密码，任何人都无法再更改此标签。',
      },
      unlock: { title: '解锁此标签吗？', message: '之后任何人都可以更改它。' },
    },
    quote: '“{{text}}”',
  },
  saidBy: {
    code: '这是二维码的内容，并非来自 Orvik',
    link: '这是链接的内容，并非来自 Orvik',
    notification: '这是通知的内容，并非来自 Orvik',
    page: '这是网页的内容，并非来自 Orvik',
  },
  unknownPage: '某网页',
  identify: '{{brand}}想确认是您本人',
  notByCodes: {
    title: '二维码和链接不能执行此操作',
    message: '只有您本人要求时，Orvik 才会执行。',
  },
  notByNotifications: '通知不能执行此操作',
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
    message: '请在应用中自行打开 Orvik 的这个页面。',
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
