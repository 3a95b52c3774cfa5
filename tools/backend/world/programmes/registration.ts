/** How people become members, and what they get for it. */
import type { PlainObject } from '@/core/util/objects';
import { WORLD_ORIGIN } from '../../http/origin';
import type { Brand } from '../brands/brand';
import { picture } from '../pictures';
import type { Discount } from '../voucher';
import { signupSteps } from './paid';
import type { ProgrammePart } from './programme';

export interface JoinedBrand {
  /** The brand issues the card itself, after a registration. */
  managed?: boolean;
  /** The terms that a new member agrees to: a page that fits a screen, or one that must be scrolled. */
  terms?: 'short' | 'long';
  /** Changes to the form's fields. */
  fields?: readonly (string | PlainObject)[];
  welcome?: { name: string; description: string; discount?: Discount };
  /** How many cards a person may hold, 0 for any number; one without it. */
  perUser?: number;
  /** Takes nobody in at present; only the backend knows. */
  full?: boolean;
}

const form = (key: string, { terms, fields }: Brand) => ({
  name: 'profile',
  ...(terms && { params: { policyUrl: `${WORLD_ORIGIN}/terms/${key}.html` } }),
  ...(fields && { fields }),
});

/** What the brand gives for joining; its cards carry a copy until they are registered. */
export const welcomeOffer = (key: string, { welcome }: Brand) =>
  welcome && {
    welcomeOffer: {
      ...welcome,
      images: [{ url: picture(`${key}-hero`) }],
      globalize: { default: 'en', t: {} },
    },
  };

export const registration: ProgrammePart = (key, brand) => ({
  features: { managed: brand.managed ?? false },
  policies: { perUser: brand.perUser ?? 1 },
  ...(brand.full && { full: true }),
  formTemplate: brand.managed ? form(key, brand) : { name: 'cardNumber' },
  ...(brand.managed && { flows: { signup: { steps: signupSteps(brand) } } }),
  ...welcomeOffer(key, brand),
});
