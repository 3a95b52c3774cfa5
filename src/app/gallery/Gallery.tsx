/**
 * Every control of the app, a page an area, in light or dark: where it is looked at before it
 * reaches a screen. `EXPO_PUBLIC_GALLERY=kit npm start` opens that page in place of the app; its
 * words are for developers.
 */
import { lazy, Suspense, use, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { KeyboardProvider } from 'react-native-keyboard-controller';
import { SafeAreaProvider, SafeAreaView } from 'react-native-safe-area-context';
import { Flights } from '@/app/Flights';
import { globalI18nManager } from '@/core/i18n/manager';
import { CURRENT_SCHEMA_VERSION } from '@/data/database/databaseFile';
import { allSchemas } from '@/data/database/schemas';
import { RealmProvider } from '@/data/hooks/live';
import { openDatabase } from '@/platform/database';
import { NavButton } from '@/shared/ui/buttons/NavButton';
import { Row } from '@/shared/ui/gallery/parts';
import { ModalProvider } from '@/shared/ui/modals/ModalProvider';
import { OverlayHost } from '@/shared/ui/overlays/OverlayHost';
import type { ColorMode } from '@/shared/ui/theme/colors';
import { ThemeProvider, useTheme, useThemeMode } from '@/shared/ui/theme/ThemeProvider';
import { GALLERY_PAGES } from './pages';

/** Empty: brands and permissions are read live. */
const opening = openDatabase({ path: ':memory:', schemaVersion: CURRENT_SCHEMA_VERSION, schema: allSchemas });

void globalI18nManager.init();

const PAGES = Object.entries(GALLERY_PAGES).map(([name, load]) => ({ name, Page: lazy(load) }));
const FIRST = PAGES.find(({ name }) => name === process.env.EXPO_PUBLIC_GALLERY) ?? PAGES[0];

export default function Gallery({ mode = 'dark' }: { readonly mode?: ColorMode }) {
  return (
    <KeyboardProvider statusBarTranslucent navigationBarTranslucent>
      <GestureHandlerRootView style={styles.root}>
        <SafeAreaProvider>
          <RealmProvider database={use(opening)}>
            <ThemeProvider initialMode={mode}>
              <ModalProvider>
                <Pages />
              </ModalProvider>
              <OverlayHost />
              <Flights />
            </ThemeProvider>
          </RealmProvider>
        </SafeAreaProvider>
      </GestureHandlerRootView>
    </KeyboardProvider>
  );
}

function Pages() {
  const { colors, spacing } = useTheme();
  const { mode, toggleMode } = useThemeMode();
  const [shown, show] = useState(FIRST);
  return (
    <SafeAreaView style={[styles.root, { backgroundColor: colors.background.primary }]}>
      <ScrollView contentContainerStyle={{ padding: spacing.lg, gap: spacing.xxl }}>
        <Row>
          {PAGES.map((page) => (
            <NavButton key={page.name} title={page.name} onPress={() => show(page)} />
          ))}
          <NavButton title={mode === 'dark' ? 'Light' : 'Dark'} onPress={toggleMode} />
        </Row>
        <Suspense>{shown && <shown.Page />}</Suspense>
      </ScrollView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({ root: { flex: 1 } });
