export type HapticPattern =
  | 'selection'
  | 'impactLight'
  | 'impactMedium'
  | 'impactHeavy'
  | 'notificationSuccess'
  | 'notificationWarning'
  | 'notificationError'
  /** A long one, after a moment: for whoever has the phone in the pocket. */
  | 'call';

export type PlayHaptic = (pattern: HapticPattern) => void;
