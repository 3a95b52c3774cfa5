import type { NativeStackNavigationProp } from '@react-navigation/native-stack';

/** Each screen finds what it needs in the state of onboarding, so that a restart changes nothing. */
export type ReceptionRoutes = {
  Start: undefined;
  PhoneVerification: undefined;
  ValueProposition: undefined;
  ProfileSetup: undefined;
};
export type ReceptionRoute = keyof ReceptionRoutes;
export type ReceptionNavigation = NativeStackNavigationProp<ReceptionRoutes>;
