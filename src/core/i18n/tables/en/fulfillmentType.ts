export const fulfillmentType = {};
