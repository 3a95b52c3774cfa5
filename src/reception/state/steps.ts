/** The steps of onboarding, which one follows which, and what must be known at each. */

/** Stored as they stand; most are also the name of their screen's route. */
export const ReceptionStep = {
  START: 'Start',
  PHONE_VERIFICATION: 'PhoneVerification',
  CARD_REVEAL: 'CardReveal',
  VALUE_PROPOSITION: 'ValueProposition',
  PROFILE_SETUP: 'ProfileSetup',
  COMPLETE: 'Complete',
} as const;
export type ReceptionStep = (typeof ReceptionStep)[keyof typeof ReceptionStep];

export const UserJourney = {
  /** A brand has sent the newcomer a card already. */
  NEW_USER_STARTUP_CARD: 'new_user_startup_card',
  NEW_USER_WALLET_DISCOVERY: 'new_user_wallet_discovery',
  RETURNING_USER: 'returning_user',
  V6_UPGRADE: 'v6_upgrade',
} as const;
export type UserJourney = (typeof UserJourney)[keyof typeof UserJourney];

export interface DeviceCapabilityEntry {
  readonly category: string;
  readonly available: boolean;
  readonly support: readonly unknown[];
}

/** What the person has chosen in the phone field, also before there is a number. */
export interface ReceptionPreferences {
  readonly lastSelectedCountry: string | null;
  readonly lastCallingCode: string | null;
}

/** What onboarding has learned so far. */
export interface ReceptionFacts {
  userJourney: UserJourney;
  /** Digits with the country's code, without "+". */
  phoneNumber?: string;
  phoneCountryCode?: string;
  phoneRegionCode?: string;
  /** The server's handle of the code that is on its way. */
  verifyToken?: string;
  /** So long nobody can ask for another one. How long the code itself is good for is up to the server. */
  otpExpiresAt?: number;
  verificationChannel?: string;
  verificationAttempts?: number;
  verificationStartedAt?: number;
  lastVerificationAttemptAt?: number;
  isPhoneVerified?: boolean;
  userId?: string;
  hasStartupCard?: boolean;
  isNewUser?: boolean;
  cardId?: string;
  cardmasterId?: string;
  deviceCapabilities?: Readonly<Record<string, DeviceCapabilityEntry>>;
}

export interface ReceptionState extends ReceptionFacts {
  currentStep: ReceptionStep;
  completedSteps: readonly ReceptionStep[];
  createdAt: number;
  stateId: string;
  preferences?: ReceptionPreferences;
}

export const isReceptionStep = (value: unknown): value is ReceptionStep =>
  Object.values(ReceptionStep).some((step) => step === value);

const { START, PHONE_VERIFICATION, CARD_REVEAL, VALUE_PROPOSITION, PROFILE_SETUP, COMPLETE } = ReceptionStep;

export const STEP_REQUIREMENTS: Readonly<Record<ReceptionStep, ReadonlyArray<keyof ReceptionFacts>>> = {
  [START]: [],
  [PHONE_VERIFICATION]: ['phoneNumber'],
  [CARD_REVEAL]: ['phoneNumber', 'isPhoneVerified', 'hasStartupCard'],
  [VALUE_PROPOSITION]: ['phoneNumber', 'isPhoneVerified'],
  [PROFILE_SETUP]: ['phoneNumber', 'isPhoneVerified'],
  [COMPLETE]: ['phoneNumber', 'isPhoneVerified', 'userId'],
};

type Transitions = Readonly<Partial<Record<ReceptionStep, readonly ReceptionStep[]>>>;

const WITH_CARD: Transitions = {
  [START]: [PHONE_VERIFICATION],
  [PHONE_VERIFICATION]: [CARD_REVEAL],
  [CARD_REVEAL]: [PROFILE_SETUP],
  [PROFILE_SETUP]: [COMPLETE],
};
const DISCOVERY: Transitions = {
  [START]: [PHONE_VERIFICATION],
  [PHONE_VERIFICATION]: [VALUE_PROPOSITION],
  [VALUE_PROPOSITION]: [PROFILE_SETUP],
  [PROFILE_SETUP]: [COMPLETE],
};
const RETURNING: Transitions = { [START]: [PHONE_VERIFICATION], [PHONE_VERIFICATION]: [COMPLETE] };

const TRANSITIONS: Readonly<Record<UserJourney, Transitions>> = {
  [UserJourney.NEW_USER_STARTUP_CARD]: WITH_CARD,
  [UserJourney.NEW_USER_WALLET_DISCOVERY]: DISCOVERY,
  [UserJourney.RETURNING_USER]: RETURNING,
  [UserJourney.V6_UPGRADE]: RETURNING,
};

/** A stored journey can be one that only another version knows. */
export const getValidTransitions = (journey: UserJourney, step: ReceptionStep): readonly ReceptionStep[] =>
  (TRANSITIONS[journey] ?? WITH_CARD)[step] ?? [];

export const isValidTransition = (journey: UserJourney, from: ReceptionStep, to: ReceptionStep): boolean =>
  getValidTransitions(journey, from).includes(to);
