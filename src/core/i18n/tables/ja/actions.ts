import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: 'チェックインが必要です',
    message: '先にQRコードを読み取ってチェックインしてください。',
  },
  cardFound: {
    title: 'カードが見つかりました',
    message: 'カードをウォレットに戻しました。',
  },
  cardHeld: {
    title: '追加済みのカードです',
    message: 'このカードはすでにウォレットにあります。',
  },
  cardRefused: 'カードを追加できません',
  inYourName: {
    trust: '提供元を信頼できる場合だけ許可してください。',
    prompt: 'ご本人であることを確認',
  },
  questions: {
    there: {
      title: '{{place}}にいますか？',
      message: '{{brand}}に伝わります。',
      spot: 'ご注文は「{{spot}}」に届きます。',
    },
    shift: {
      begin: '{{place}}で勤務を始めますか？',
      end: '{{place}}での勤務を終えますか？',
      message: '{{brand}}が時刻を記録します。',
    },
    order: {
      title: '注文をバッグに読み込みますか？',
      message: '中身は{{brand}}が決めます。まだ支払いはありません。',
    },
    offer: {
      title: '「{{offer}}」を今使いますか？',
      message: '{{brand}}で使用済みとなり、取り消せません。',
    },
    act: {
      code: 'このコードに{{brand}}での代わりの操作を許可しますか？',
      link: 'このリンクに{{brand}}での代わりの操作を許可しますか？',
      notification: 'この通知に{{brand}}での代わりの操作を許可しますか？',
      page: 'このページに{{brand}}での代わりの操作を許可しますか？',
      message: 'あなたの名前で{{host}}にリクエストを送ります。その結果はOrvikにはわかりません。',
    },
    leave: {
      title: 'Orvikを離れますか？',
      code: 'このコードは別のアプリを開きます：{{address}}',
      link: 'このリンクは別のアプリを開きます：{{address}}',
      notification: 'この通知は別のアプリを開きます：{{address}}',
      page: 'このページは別のアプリを開きます：{{address}}',
    },
    copy: 'このテキストをコピーしますか？',
    give: 'コピーした内容を{{brand}}に渡しますか？',
    calendar: '「{{title}}」をカレンダーに追加しますか？',
    tag: {
      write: { title: 'このタグに書き込みますか？', message: '今の内容が「{{text}}」に置き換わります。' },
      lock: {
        title: 'このタグをロックしますか？',
        message: 'パスワードを知っているのは{{brand}}だけです。パスワードがないと、誰もタグを変更できなくなります。',
      },
      unlock: { title: 'このタグのロックを解除しますか？', message: '解除すると、誰でも変更できるようになります。' },
    },
    quote: '「{{text}}」',
  },
  saidBy: {
    code: 'これはOrvikではなく、コードの内容です',
    link: 'これはOrvikではなく、リンクの内容です',
    notification: 'これはOrvikではなく、通知の内容です',
    page: 'これはOrvikではなく、ウェブページの内容です',
  },
  unknownPage: 'ウェブページ',
  identify: '{{brand}}がご本人であることを確認します',
  notByCodes: {
    title: 'コードやリンクからはできません',
    message: 'この操作は、ご自身で行った場合にのみ実行されます。',
  },
  notByNotifications: '通知からはできません',
  toBeScanned: {
    title: 'このコードをOrvikでスキャンしてください',
    message: 'コードの前にいるときだけ使えます。',
  },
  notYet: {
    title: 'まだご利用いただけません',
    message: 'この機能はまだOrvikでお使いいただけません。今後のアップデートで追加されます。',
  },
  notFromOutside: {
    title: '開けません',
    message: 'Orvikのこの画面は、アプリ内でご自身で開いてください。',
  },
  failures: {
    input: '入力内容をご確認のうえ、もう一度お試しください',
    context: '必要な情報を読み込めませんでした。もう一度お試しください。',
    rule: '現在この操作はご利用いただけません',
    permission: 'この操作を行う権限がありません',
    network: 'ネットワークに接続できませんでした。接続を確認して、もう一度お試しください。',
    system: 'システムエラーが発生しました。しばらくしてからお試しください。',
  },
};
