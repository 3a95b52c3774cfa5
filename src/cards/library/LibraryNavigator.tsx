/** The Library tab: where cards are found, and over it whatever a chosen one leads to. */
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { memo } from 'react';
import { CardAddScreen } from '@/cards/add/CardAddScreen';
import { GiftCardScreen } from '@/cards/giftCards/GiftCardScreen';
import { CardJoinScreen } from '@/cards/join/CardJoinScreen';
import { useTranslation } from '@/core/i18n/useTranslation';
import { returnByNavigate } from '@/shared/ui/navigation/returnByNavigate';
import { keepScreensInPlace } from '@/shared/ui/navigation/ScreenInPlace';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CardLibraryScreen } from './CardLibraryScreen';
import { CategoryCardsScreen } from './CategoryCardsScreen';
import type { LibraryRoutes } from './routes';
import { addOptions, categoryOptions, libraryOptions, purchaseOptions } from './screenOptions';

const Stack = createNativeStackNavigator<LibraryRoutes>();

export const LibraryNavigator = memo(function LibraryNavigator() {
  const { t } = useTranslation();
  const contentStyle = { backgroundColor: useTheme().colors.background.primary };
  return (
    <Stack.Navigator
      screenOptions={{ headerShown: false, contentStyle, title: t('card.add') }}
      screenLayout={keepScreensInPlace}
      UNSTABLE_router={returnByNavigate}
    >
      <Stack.Screen name="CardLibrary" component={CardLibraryScreen} options={libraryOptions} />
      <Stack.Screen name="CategoryCards" component={CategoryCardsScreen} options={categoryOptions} />
      <Stack.Screen
        name="CardAddScreen"
        component={CardAddScreen}
        getId={({ params }) => params.masterId}
        options={addOptions}
      />
      <Stack.Screen
        name="CardJoinScreen"
        component={CardJoinScreen}
        getId={({ params }) => params.masterId}
        options={(given) => ({ ...purchaseOptions(given), freezeOnBlur: false })}
      />
      <Stack.Screen name="GiftCardScreen" component={GiftCardScreen} options={purchaseOptions} />
    </Stack.Navigator>
  );
});
LibraryNavigator.displayName = 'LibraryNavigator';
