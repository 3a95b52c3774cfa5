/** How the person wants a bag: what the steps of the choice, or a check-in, hand over. */
import type { PlainObject } from '@/core/util/objects';
import type { Position } from '../bagRecord';
import type { FulfillmentType, PickupLocationType } from '../vocabulary';

/** An address in its parts, as the address form and the geocoder give it. */
export type AddressParts = {
  readonly street?: string;
  readonly house?: string;
  readonly level?: string;
  readonly unit?: string;
  readonly city?: string;
  readonly state?: string;
  readonly postCode?: string;
  /** The code. */
  readonly country?: string;
  readonly geo?: PlainObject;
};

/** A convenience store as the lookup service of its brand describes it. */
export type ConvenienceStore = {
  readonly id?: string;
  readonly name?: string;
  readonly brand?: {
    readonly short?: string;
    readonly logo?: string;
    readonly logos?: readonly { readonly thumbnail?: string }[];
  };
  readonly addressList?: readonly (AddressParts & { readonly formatted?: string; readonly short?: string })[];
  readonly geo?: PlainObject;
  readonly external?: { readonly crm?: { readonly storeId?: string; readonly crmId?: string } };
};

export type FulfillmentChoice = {
  readonly type: FulfillmentType;
  readonly pickupType?: PickupLocationType;
  /** The store, the machine, the table. */
  readonly location?: {
    readonly id?: string;
    readonly name?: string;
    readonly address?: string;
    readonly unit?: string;
    readonly position?: readonly (Omit<Position, 'value'> & { readonly value: string | number })[];
  };
  /** Where to deliver, in one line; its parts say which zone it is in and reach the courier. */
  readonly address?: string;
  readonly addressParts?: AddressParts;
  readonly shortAddress?: string;
  readonly addressLabel?: string;
  /** Of the clock where it goes, unless the place itself says so. */
  readonly timeZone?: string;
  /** `leadTime` in minutes. */
  readonly scheduledRange?: { readonly minTime: Date; readonly maxTime?: Date; readonly leadTime?: number };
  readonly recipient?: PlainObject;
  readonly note?: string;
  readonly metadata?: { readonly sessionId?: string; readonly cstore?: ConvenienceStore };
};
