/**
 * The calls that the product's backend answers, by API group and name. The settings service
 * lays the server's own entries over these; the stand-in backend of development serves them.
 */

type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface EndpointDescriptor {
  /** Relative to the group's host; "{name}" takes a field of the body, "?{qs}" the rest of it. */
  uri: string;
  method: HttpMethod;
  /** Milliseconds. */
  timeout?: number;
  crm?: boolean;
  staff?: boolean;
  formData?: boolean;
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

const post = (uri: string, more: Partial<EndpointDescriptor> = {}): EndpointDescriptor => ({
  uri,
  method: 'POST',
  ...more,
});

const eachModel = (path: string): EndpointGroup =>
  Object.fromEntries(SYNC_MODELS.map((model) => [model, post(`${path}/${model}`, { timeout: 30_000 })]));

/** A payment asks a bank, and one given up too early may still have gone through. */
const PAYMENT_TIMEOUT = 60_000;
const UPLOAD_TIMEOUT = 60_000;

const payment = (uri: string) => post(uri, { timeout: PAYMENT_TIMEOUT });
const upload = (uri: string) => post(uri, { formData: true, timeout: UPLOAD_TIMEOUT });

const sharing = (path: string) =>
  ({
    shareToMany: post(`${path}/{id}/shares`),
    shareCancel: { uri: `${path}/{id}/shares/{sharingId}`, method: 'DELETE' },
  }) satisfies EndpointGroup;

export const ENDPOINTS = {
  Accounts: {
    otp: post('accounts/otp'),
    otpVerify: post('accounts/otp/verify'),
    refreshToken: post('accounts/token', { options: { allowInvalidToken: true } }),
    launch: post('accounts/launch'),
    logout: post('accounts/logout'),
    changeMobile: post('accounts/mobile'),
    verifyChangeMobile: post('accounts/mobile/verify'),
    delete: { uri: 'accounts/me', method: 'DELETE' },
    registerPasskeyInit: post('accounts/passkeys/register'),
    registerPasskeyComplete: post('accounts/passkeys/register/verify'),
    authenticatePasskeyInit: post('accounts/passkeys/login'),
    authenticatePasskeyComplete: post('accounts/passkeys/login/verify'),
    listPasskeys: { uri: 'accounts/{userId}/passkeys', method: 'GET' },
    removePasskey: { uri: 'accounts/{userId}/passkeys/{credentialId}', method: 'DELETE' },
  },
  Installations: { register: post('installations') },
  Sync: { sync: eachModel('sync'), fetch: eachModel('fetch') },

  Persons: {
    update: { uri: 'persons/{id}', method: 'PATCH' },
    profileImageCreate: post('persons/{id}/images'),
    // Not a GET: a mobile number does not belong in an address.
    profile: post('persons/lookup'),
    checkin: post('persons/checkin'),
  },
  Images: {
    profileUpload: upload('images/profile/{id}'),
    profileDelete: { uri: 'images/profile/{id}', method: 'DELETE' },
    customCardUpload: upload('images/cards/{id}'),
    customCardDownload: { uri: 'images/cards/{id}', method: 'GET' },
  },

  Cards: {
    register: post('cards'),
    registerIssued: post('cards/{id}/register'),
    accept: post('cards/{id}/accept'),
    decline: post('cards/{id}/decline'),
    requestActivate: post('cards/{id}/activation'),
    activate: post('cards/{id}/activation/verify'),
    fetch: post('cards/fetch'),
    notified: post('cards/notified'),
    request: post('cardmasters/{masterId}/requests'),
    customImageCreate: post('cards/{cardId}/images'),
    ...sharing('cards'),

    fulfillmentsAvailability: post('cardmasters/{masterId}/fulfillments/availability'),
    order: post('cardmasters/{masterId}/orders'),
    orderPay: payment('cardmasters/{masterId}/orders/pay'),
    orderCommit: payment('cardmasters/{masterId}/orders/commit'),
    orderCancel: payment('cardmasters/{masterId}/orders/cancel'),
    pay: payment('cardmasters/{masterId}/payments'),
    payCommit: payment('cardmasters/{masterId}/payments/commit'),
    payCancel: payment('cardmasters/{masterId}/payments/cancel'),
    payIntent: payment('cardmasters/{masterId}/payments/intents'),
    payIntentCancel: payment('cardmasters/{masterId}/payments/intents/cancel'),
    paySend: payment('cards/{cardId}/transfers'),
    paymentMethodsCreate: post('cardmasters/{masterId}/paymentmethods'),
    paymentMethodsDelete: post('cardmasters/{masterId}/paymentmethods/delete'),
  },
  Card: { orderStatus: { uri: 'cardmasters/{masterId}/orders/{id}', method: 'GET' } },
  CardMaster: { orderCreateWithPayment: payment('cardmasters/{masterId}/orders/paid') },

  Offer: {
    request: post('cardmasters/{id}/offers'),
    redeem: post('offers/{id}/redeem'),
    notified: post('offers/notified'),
    ...sharing('offers'),
  },
  Reward: {
    request: post('cardmasters/{id}/rewards'),
    notifiedStamps: post('rewards/{id}/stamps/notified'),
  },
  Message: {
    request: post('cardmasters/{id}/messages'),
    fetch: post('messages/fetch'),
    update: { uri: 'messages/{id}', method: 'PATCH' },
  },

  Actions: {
    get: { uri: 'actions/{id}', method: 'GET' },
    intent: post('actions/{id}/intent'),
  },
  Bags: { from: post('bags/from') },
  Shop: { search: post('shop/search'), searchCategories: post('shop/categories') },
  Product: { lookup: { variant: post('products/variants') } },
  Widget: { upsert: post('widgets/data') },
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
export type CallName<Group extends CallGroup> = Extract<Call, readonly [Group, string]>[1];
