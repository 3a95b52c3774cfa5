/** The screens of onboarding, from the one where the person stands. */
import { DefaultTheme, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { useState } from 'react';
import { keepScreensFocus, UNTITLED } from '@/shared/ui/navigation/ScreenInPlace';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useOnboardingHost } from '../host';
import { AMBER } from '../start/AmberScreen';
import { StartScreen } from '../start/StartScreen';
import { PhoneVerificationScreen } from '../verification/PhoneVerificationScreen';
import type { ReceptionRoute, ReceptionRoutes } from './routes';

const Stack = createNativeStackNavigator<ReceptionRoutes>();

const OPTIONS: NativeStackNavigationOptions = {
  headerShown: false,
  gestureEnabled: false,
  animation: 'slide_from_right',
  animationDuration: DURATION_STANDARD,
};
const GROUND = { ...DefaultTheme, colors: { ...DefaultTheme.colors, background: AMBER } };

/** The code screen has the number below it, so that there is a way back to correct it. */
const stackOf = (route: ReceptionRoute) =>
  route === 'PhoneVerification'
    ? { index: 1, routes: [{ name: 'Start' }, { name: route }] }
    : { index: 0, routes: [{ name: route }] };

interface ReceptionNavigatorProps {
  readonly firstRoute: ReceptionRoute;
  readonly onReady?: () => void;
}

export function ReceptionNavigator({ firstRoute, onReady }: ReceptionNavigatorProps) {
  const { ValueProposition, ProfileSetup } = useOnboardingHost();
  const [initialState] = useState(() => stackOf(firstRoute));
  return (
    <NavigationContainer theme={GROUND} documentTitle={UNTITLED} initialState={initialState} onReady={onReady}>
      <Stack.Navigator screenOptions={OPTIONS} screenLayout={keepScreensFocus}>
        <Stack.Screen name="Start" component={StartScreen} options={{ animation: 'none' }} />
        <Stack.Screen name="PhoneVerification" component={PhoneVerificationScreen} />
        <Stack.Screen name="ValueProposition" component={ValueProposition} />
        <Stack.Screen name="ProfileSetup" component={ProfileSetup} options={{ animation: 'none' }} />
      </Stack.Navigator>
    </NavigationContainer>
  );
}
