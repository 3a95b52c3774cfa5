export const spot = {
  checkIn: 'Check in',
  checkOut: 'Check out',
  checkOutPrompt: 'Check out of {{spotName}}?',
  thisPlace: 'this location',
  checkedInAt: 'Checked in: {{date}}',
  checkInFailedTitle: 'Check-in failed',
  checkOutFailedTitle: 'Check-out failed',
  nfcCheckInRetry: 'Please try again.',
};
