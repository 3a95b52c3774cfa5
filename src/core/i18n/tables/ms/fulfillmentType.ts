import type { Texts } from '../en/table';

export const fulfillmentType: Texts<'fulfillmentType'> = {};
