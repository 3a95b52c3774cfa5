/**
 * The calls that the product's backend answers, by API group and name. The settings service
 * lays the server's own entries over these; the stand-in backend of development serves them.
 */

type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/**
 * Whether a call may be sent again when no answer came, because the first one may have been carried out:
 * - free: it only asks or says how things stand, and a second time changes nothing;
 * - keyed: it does something, and carries a key by which the server knows it again;
 * - never: it goes out once, and whoever sent it finds out what became of it, or leaves it to the person.
 */
export type Repeat = 'free' | 'keyed' | 'never';

export interface EndpointDescriptor {
  /** Relative to the group's host; "{name}" takes a field of the body, "?{qs}" the rest of it. */
  uri: string;
  method: HttpMethod;
  /** Milliseconds. */
  timeout?: number;
  crm?: boolean;
  staff?: boolean;
  formData?: boolean;
  /** Without it only a GET is free, and all else is never repeated. What the server lays over it doesn't count. */
  repeat?: Repeat;
  /**
   * When no answer came to a keyed call, the same request repeats it until the server has decided; with this for some
   * minutes only, since people soon want the same again, such as another one-time code.
   */
  until?: 'minutes';
  /** It gives away something of value, or the account: the client asks for the phone's owner first. */
  isOwners?: true;
  options?: { transaction?: boolean; zip?: boolean; allowInvalidToken?: boolean };
}

export interface EndpointGroup {
  [name: string]: EndpointDescriptor | EndpointGroup;
}

const SYNC_MODELS = [
  'person',
  'settings',
  'usersettings',
  'card',
  'cardmaster',
  'offer',
  'merchant',
  'place',
  'placelist',
  'action',
  'reward',
  'message',
  'widgetdata',
  'appevent',
  'discovermessage',
] as const;

const saying =
  (repeat: Repeat, usual: Partial<EndpointDescriptor> = {}) =>
  (uri: string, more: Partial<EndpointDescriptor> = {}): EndpointDescriptor => ({
    uri,
    method: 'POST',
    repeat,
    ...usual,
    ...more,
  });

const free = saying('free');
const keyed = saying('keyed');
const never = saying('never');

const get = (uri: string) => free(uri, { method: 'GET' });
const remove = (uri: string) => keyed(uri, { method: 'DELETE' });

const eachModel = (path: string): EndpointGroup =>
  Object.fromEntries(SYNC_MODELS.map((model) => [model, free(`${path}/${model}`, { timeout: 30_000 })]));

/** A payment asks a bank, and one given up too early may still have gone through. */
const PAYMENT = { timeout: 60_000 };
const keyedPayment = saying('keyed', PAYMENT);
const singlePayment = saying('never', PAYMENT);

/** To an id that is there already: the same picture again. */
const upload = saying('free', { formData: true, timeout: 60_000 });

const sharing = (path: string) =>
  ({
    shareToMany: keyed(`${path}/{id}/shares`, { isOwners: true }),
    shareCancel: remove(`${path}/{id}/shares/{sharingId}`),
  }) satisfies EndpointGroup;

export const ENDPOINTS = {
  Accounts: {
    otp: keyed('accounts/otp', { until: 'minutes' }),
    otpVerify: never('accounts/otp/verify'),
    refreshToken: free('accounts/token', { options: { allowInvalidToken: true } }),
    launch: free('accounts/launch'),
    logout: free('accounts/logout'),
    changeMobile: never('accounts/mobile', { isOwners: true }),
    verifyChangeMobile: never('accounts/mobile/verify'),
    delete: never('accounts/me', { method: 'DELETE', isOwners: true }),
    registerPasskeyInit: free('accounts/passkeys/register'),
    registerPasskeyComplete: keyed('accounts/passkeys/register/verify'),
    authenticatePasskeyInit: free('accounts/passkeys/login'),
    authenticatePasskeyComplete: keyed('accounts/passkeys/login/verify'),
    listPasskeys: get('accounts/{userId}/passkeys'),
    removePasskey: remove('accounts/{userId}/passkeys/{credentialId}'),
  },
  Installations: { register: free('installations') },
  Sync: { sync: eachModel('sync'), fetch: eachModel('fetch') },

  Persons: {
    update: free('persons/{id}', { method: 'PATCH' }),
    profileImageCreate: keyed('persons/{id}/images'),
    // Not a GET: a mobile number does not belong in an address.
    profile: free('persons/lookup'),
    checkin: keyed('persons/checkin', { until: 'minutes' }),
  },
  Images: {
    profileUpload: upload('images/profile/{id}'),
    profileDelete: remove('images/profile/{id}'),
    customCardUpload: upload('images/cards/{id}'),
    customCardDownload: get('images/cards/{id}'),
  },

  Cards: {
    register: never('cards'),
    registerIssued: never('cards/{id}/register'),
    accept: keyed('cards/{id}/accept'),
    decline: keyed('cards/{id}/decline'),
    requestActivate: keyed('cards/{id}/activation', { until: 'minutes' }),
    activate: keyed('cards/{id}/activation/verify'),
    fetch: free('cards/fetch'),
    notified: free('cards/notified'),
    request: keyed('cardmasters/{masterId}/requests'),
    customImageCreate: keyed('cards/{cardId}/images'),
    ...sharing('cards'),

    fulfillmentsAvailability: free('cardmasters/{masterId}/fulfillments/availability'),
    order: never('cardmasters/{masterId}/orders'),
    orderPay: singlePayment('cardmasters/{masterId}/orders/pay'),
    orderCommit: keyedPayment('cardmasters/{masterId}/orders/commit'),
    orderCancel: keyedPayment('cardmasters/{masterId}/orders/cancel'),
    pay: singlePayment('cardmasters/{masterId}/payments'),
    payCommit: keyedPayment('cardmasters/{masterId}/payments/commit'),
    payCancel: keyedPayment('cardmasters/{masterId}/payments/cancel'),
    payIntent: keyedPayment('cardmasters/{masterId}/payments/intents'),
    payIntentCancel: keyedPayment('cardmasters/{masterId}/payments/intents/cancel'),
    paySend: keyedPayment('cards/{cardId}/transfers', { isOwners: true }),
    paymentMethodsCreate: keyed('cardmasters/{masterId}/paymentmethods'),
    paymentMethodsDelete: keyed('cardmasters/{masterId}/paymentmethods/delete'),
  },
  Card: { orderStatus: get('cardmasters/{masterId}/orders/{id}') },
  CardMaster: { orderCreateWithPayment: keyedPayment('cardmasters/{masterId}/orders/paid') },

  Offer: {
    request: keyed('cardmasters/{id}/offers', { until: 'minutes' }),
    redeem: keyed('offers/{id}/redeem'),
    notified: free('offers/notified'),
    ...sharing('offers'),
  },
  Reward: {
    request: keyed('cardmasters/{id}/rewards', { until: 'minutes' }),
    notifiedStamps: free('rewards/{id}/stamps/notified'),
  },
  Message: {
    request: keyed('cardmasters/{id}/messages', { until: 'minutes' }),
    fetch: free('messages/fetch'),
    update: free('messages/{id}', { method: 'PATCH' }),
  },

  Actions: {
    get: get('actions/{id}'),
    intent: keyed('actions/{id}/intent'),
  },
  Bags: { from: free('bags/from') },
  Shop: { search: free('shop/search'), searchCategories: free('shop/categories') },
  Product: { lookup: { variant: free('products/variants') } },
  Widget: { upsert: free('widgets/data') },
} satisfies EndpointGroup;

/** Every call as its group, nested ones with dots, and its name. */
type CallsOf<Tree, Path extends string = ''> = string extends keyof Tree
  ? readonly [group: Path, name: string]
  : {
      [Name in keyof Tree & string]: Tree[Name] extends EndpointDescriptor
        ? readonly [group: Path, name: Name]
        : CallsOf<Tree[Name], Path extends '' ? Name : `${Path}.${Name}`>;
    }[keyof Tree & string];

type Call = CallsOf<typeof ENDPOINTS>;
export type CallGroup = Call[0];
/** Both names as one. */
export type CallPath = { [Group in CallGroup]: `${Group}.${CallName<Group>}` }[CallGroup];
export type CallName<Group extends CallGroup> = Extract<Call, readonly [Group, string]>[1];
