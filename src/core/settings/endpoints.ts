/**
 * The calls that the product's backend answers, by API group and name. The settings service
 * lays the server's own entries over these; the stand-in backend of development serves them.
 */

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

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
  },
  Sync: { sync: eachModel('sync'), fetch: eachModel('fetch') },
  Persons: {
    update: { uri: 'persons/{id}', method: 'PATCH' },
    profileImageCreate: post('persons/{id}/images'),
  },
  Installations: { register: post('installations') },
  Images: {
    profileUpload: post('images/profile/{id}', { formData: true, timeout: 60_000 }),
    profileDelete: { uri: 'images/profile/{id}', method: 'DELETE' },
  },
} satisfies EndpointGroup;
