/** The Wallet tab: the list of cards, and over it the card that was opened. */
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { memo } from 'react';
import { CardDetailScreen } from '@/cards/detail/CardDetailScreen';
import { CardEditScreen } from '@/cards/editScreen/CardEditScreen';
import { useTranslation } from '@/core/i18n/useTranslation';
import { hiddenScreens } from '@/platform/stackTransitions';
import { returnByNavigate } from '@/shared/ui/navigation/returnByNavigate';
import { keepScreensInPlace } from '@/shared/ui/navigation/ScreenInPlace';
import { DURATION_QUICK, DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CardListScreen } from './CardListScreen';
import type { WalletRoutes } from './routes';

const Stack = createNativeStackNavigator<WalletRoutes>();

/** A covered list still draws: cards land on it before it is seen again. */
const SHARED: NativeStackNavigationOptions = { headerShown: false, freezeOnBlur: false };

export const CardsNavigator = memo(function CardsNavigator() {
  const { t } = useTranslation();
  const contentStyle = { backgroundColor: useTheme().colors.background.primary };
  return (
    <Stack.Navigator
      screenOptions={{ ...SHARED, title: t('card.one') }}
      screenLayout={keepScreensInPlace}
      UNSTABLE_router={returnByNavigate}
    >
      <Stack.Screen name="CardsList" component={CardListScreen} options={{ title: t('card.wallet') }} />
      <Stack.Screen
        name="CardDetail"
        component={CardDetailScreen}
        getId={({ params }) => params.cardId}
        options={({ route: { params } }) => ({
          ...hiddenScreens.covering,
          contentStyle,
          animation: 'slide_from_right',
          animationDuration: DURATION_STANDARD,
          gestureEnabled: false,
          fullScreenGestureEnabled: false,
          ...params.options,
        })}
      />
      <Stack.Screen
        name="CardEdit"
        component={CardEditScreen}
        options={({ route: { params } }) => {
          const animation = params.animation ?? (params.morphOnBack ? 'fade' : 'default');
          return {
            ...hiddenScreens.covering,
            contentStyle,
            animation,
            ...(animation === 'fade' && { animationDuration: DURATION_QUICK }),
            // The screen has a way back of its own, which asks about what was entered.
            gestureEnabled: params.gestureEnabled ?? false,
            fullScreenGestureEnabled: false,
          };
        }}
      />
    </Stack.Navigator>
  );
});
CardsNavigator.displayName = 'CardsNavigator';
