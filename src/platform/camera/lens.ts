/** Cards and codes are held close by, and must neither look bent nor be out of reach. */
export const CLOSE_BY = { physicalDevices: ['wide-angle' as const] };
