export const fulfillmentType = {
  pickup: 'Pickup',
  deliver: 'Delivery',
  store: 'In the store',
  dineIn: 'At the table',
  vending: 'From the machine',
  digital: 'Online',
  other: 'Other',
};
