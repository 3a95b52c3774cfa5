/**
 * What an action can be: a noun and one of its verbs. Links, codes, pages, widgets and the server
 * name actions by these words, so a released word stays as it is.
 */

export const ActionObject = {
  ACTION: 'action',
  APP: 'app',
  PAY: 'pay',
  ORDER: 'order',
  BAG: 'bag',
  SHOP: 'shop',
  CARD: 'card',
  OFFER: 'offer',
  REWARD: 'reward',
  ORVIKCODE: 'orvikcode',
  MESSAGE: 'message',
  COMMUNICATE: 'communicate',
  NETWORK: 'network',
  REMOTE: 'remote',
  SYSTEM: 'system',
  INTERACT: 'interact',
  ENGAGE: 'engage',
  PERMISSIONS: 'permissions',
  MEDIA: 'media',
  LOCATION: 'location',
  FILE: 'file',
  FORM: 'form',
  WEB: 'web',
  NFC: 'nfc',
  SYNC: 'sync',
  TRACK: 'track',
  PLACE: 'place',
  MACHINE: 'machine',
} as const;
export type ActionObject = (typeof ActionObject)[keyof typeof ActionObject];

type MemberName<Verb extends string> = Verb extends `${infer Head}.${infer Tail}`
  ? `${Uppercase<Head>}_${Uppercase<Tail>}`
  : Uppercase<Verb>;
type Verbs<Verb extends string> = { readonly [Value in Verb as MemberName<Value>]: Value };

/** Each verb under its own name in upper case: "update.required" is `UPDATE_REQUIRED`. */
const verbs = <Verb extends string>(...names: readonly Verb[]): Verbs<Verb> =>
  Object.fromEntries(names.map((name) => [name.toUpperCase().replace('.', '_'), name])) as Verbs<Verb>;

export const ActionAction = verbs('remote', 'defer', 'deferimage', 'execute');
export const AppAction = verbs('navto', 'colorscheme', 'sync', 'update', 'upgrade');
export const PaymentAction = verbs(
  'getorder',
  'request',
  'pay',
  'applepay',
  'googlepay',
  'alipay',
  'select',
  'authorize',
  'send',
  'preview',
  'requestpay',
  'addvalue',
);
export const OrderAction = verbs('at', 'card', 'products', 'commit', 'cancel', 'store');
export const BagAction = verbs(
  'build',
  'additems',
  'updateitems',
  'removeitems',
  'checkin',
  'get',
  'use',
  'open',
  'from',
  'add',
  'remove',
  'update',
  'clear',
  'checkout',
  'validate',
);
export const ShopAction = verbs(
  'browse',
  'search',
  'filter',
  'category',
  'product',
  'variant',
  'inventory',
  'pricing',
  'likebrand',
  'brand',
  'products',
);
export const CardAction = verbs('request', 'add', 'qualified', 'clockin', 'clockout', 'updateformdata', 'discover');
export const OfferAction = verbs('request', 'redeem');
export const RewardAction = verbs('request');
export const OrvikCodeAction = verbs('decode', 'handle', 'validate');
export const MessageAction = verbs('request', 'update');
export const CommunicateAction = verbs('call', 'email', 'sms', 'chat', 'messaging');
export const NetworkAction = verbs('info');
export const RemoteAction = verbs('do', 'api', 'connect', 'send', 'close', 'clean');
export const SystemAction = verbs('settings', 'time', 'timesync', 'toclipboard', 'fromclipboard', 'openapp');
export const InteractAction = verbs(
  'showloading',
  'hideloading',
  'dialog',
  'inputdialog',
  'bottommodal',
  'toast',
  'notify',
  'cancelnotify',
  'vibrate',
  'playsound',
);
export const EngageAction = verbs(
  'dialog',
  'optionsdialog',
  'auth',
  'update.required',
  'update.recommended',
  'zarbo',
  'applet',
  'ticket',
  'checkin',
  'next',
  'rateapp',
  'action',
  'primer',
);
export const PermissionAction = verbs('request', 'check', 'ask');
export const MediaAction = verbs(
  'scan',
  'barcode',
  'addcalendar',
  'getcalendar',
  'removecalendar',
  'takephoto',
  'choosephoto',
);
export const LocationAction = verbs(
  'navigate',
  'current',
  'checkin',
  'setspot',
  'removespot',
  'distance',
  'duration',
  'nearestplaces',
  'address',
  'position',
  'at',
  'currentspot',
);
export const FileAction = verbs('share', 'download', 'write');
export const FormAction = verbs('validate', 'hourssettings', 'openinghours', 'showpicker');
export const WebAction = verbs('open');
export const NfcAction = verbs('read', 'write', 'setpassword', 'removepassword');
export const SyncAction = verbs('all', 'model', 'cache');
export const TrackAction = verbs('log', 'event', 'watch');
export const PlaceAction = verbs('viewmap', 'viewnearest');
export const MachineAction = verbs('pay');

export const ACTION_VERBS: Readonly<Record<ActionObject, Readonly<Record<string, string>>>> = {
  action: ActionAction,
  app: AppAction,
  pay: PaymentAction,
  order: OrderAction,
  bag: BagAction,
  shop: ShopAction,
  card: CardAction,
  offer: OfferAction,
  reward: RewardAction,
  orvikcode: OrvikCodeAction,
  message: MessageAction,
  communicate: CommunicateAction,
  network: NetworkAction,
  remote: RemoteAction,
  system: SystemAction,
  interact: InteractAction,
  engage: EngageAction,
  permissions: PermissionAction,
  media: MediaAction,
  location: LocationAction,
  file: FileAction,
  form: FormAction,
  web: WebAction,
  nfc: NfcAction,
  sync: SyncAction,
  track: TrackAction,
  place: PlaceAction,
  machine: MachineAction,
};

/** Their verbs are all known. Those of the others may grow with what a server or a page asks for. */
const CLOSED_OBJECTS: ReadonlySet<ActionObject> = new Set([
  ActionObject.PERMISSIONS,
  ActionObject.LOCATION,
  ActionObject.CARD,
  ActionObject.OFFER,
  ActionObject.ENGAGE,
  ActionObject.SYSTEM,
  ActionObject.BAG,
  ActionObject.PAY,
  ActionObject.ORDER,
  ActionObject.FILE,
]);

export const isValidActionObject = (value: unknown): value is ActionObject =>
  typeof value === 'string' && Object.hasOwn(ACTION_VERBS, value);

/** For actions that are stored or fetched, before they run. */
export function isValidObjectActionPair(object: unknown, action: unknown): boolean {
  if (!isValidActionObject(object) || typeof action !== 'string' || !action) return false;
  return !CLOSED_OBJECTS.has(object) || isVerbOf(object)(action);
}

const isVerbOf =
  (object: ActionObject) =>
  (verb: unknown): boolean =>
    Object.values(ACTION_VERBS[object]).some((known) => known === verb);

export const isValidPermissionAction = isVerbOf(ActionObject.PERMISSIONS);
export const isValidLocationAction = isVerbOf(ActionObject.LOCATION);
export const isValidCardAction = isVerbOf(ActionObject.CARD);
export const isValidOfferAction = isVerbOf(ActionObject.OFFER);
export const isValidEngageAction = isVerbOf(ActionObject.ENGAGE);
export const isValidSystemAction = isVerbOf(ActionObject.SYSTEM);
export const isValidBagAction = isVerbOf(ActionObject.BAG);
export const isValidPaymentAction = isVerbOf(ActionObject.PAY);
export const isValidOrderAction = isVerbOf(ActionObject.ORDER);
export const isValidFileAction = isVerbOf(ActionObject.FILE);

/** Whether any of the objects whose verbs are all known has it. */
export const isValidActionType = (verb: unknown): boolean =>
  [...CLOSED_OBJECTS].some((object) => isVerbOf(object)(verb));

/** To choose from. Files are left out: what is done with them is never chosen by hand. */
export const getValidActionsForObject = (object: unknown): readonly string[] =>
  isValidActionObject(object) && CLOSED_OBJECTS.has(object) && object !== ActionObject.FILE
    ? Object.values(ACTION_VERBS[object])
    : [];

/** How it stands with a check-in. */
export const SpotStatus = {
  ACTIVE: 'active',
  EXPIRED: 'expired',
  PENDING: 'pending',
  CANCELLED: 'cancelled',
  INVALID: 'invalid',
} as const;
export type SpotStatus = (typeof SpotStatus)[keyof typeof SpotStatus];
