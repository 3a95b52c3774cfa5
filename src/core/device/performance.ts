/** The class of a device by memory and screen; image quality and animation delays follow it. */
export const PerformanceType = { HIGH: 'high', MID: 'mid', LOW: 'low' } as const;
export type PerformanceType = (typeof PerformanceType)[keyof typeof PerformanceType];
