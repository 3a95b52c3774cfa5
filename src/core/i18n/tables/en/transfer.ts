export const transfer = { transferredAt: 'Accepted {{date}}' };
