export const status = {
  active: 'Active',
  scheduled: 'Not started yet',
  transferring: 'Being given away',
  transferred: 'Given away',
  redeemed: 'Used',
  fullyRedeemed: 'Used up',
  cancelled: 'Cancelled',
  expired: 'Ended',
};
