/** The root: one tree of components for each stay in a mode. */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Keyboard, LogBox, StatusBar, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { KeyboardProvider } from 'react-native-keyboard-controller';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { crashReporter } from '@/core/crash/crashReporter';
import { ModeSwitch } from './modeSwitch';
import { PartyApp } from './party/PartyApp';
import { ReceptionApp } from './reception/ReceptionApp';
import { SplashOverlay } from './splash/SplashOverlay';
import { StartSplash } from './splash/StartSplash';

// In development its notices would lie over the tab bar; the terminal shows them all.
LogBox.ignoreAllLogs();

/** Whatever can't be drawn, the person can try again: the services that live serve the new tree, too. */
export function AppWithErrorBoundary() {
  const [attempt, setAttempt] = useState(0);
  const ErrorBoundary = crashReporter.getErrorBoundary();
  const wayOut = (
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <StartSplash hasFailed onRetry={() => setAttempt((count) => count + 1)} />
    </SafeAreaProvider>
  );
  return (
    <ErrorBoundary key={attempt} fallback={wayOut}>
      <App />
    </ErrorBoundary>
  );
}

export function App() {
  const [modes] = useState(() => new ModeSwitch());
  useEffect(() => modes.run(), [modes]);
  const { treeGeneration } = useSyncExternalStore(modes.subscribe, modes.getState);
  return (
    <KeyboardProvider statusBarTranslucent navigationBarTranslucent>
      <StatusBar barStyle="dark-content" />
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        <GestureHandlerRootView key={treeGeneration} style={styles.root}>
          <Mode modes={modes} />
        </GestureHandlerRootView>
      </SafeAreaProvider>
    </KeyboardProvider>
  );
}

function Mode({ modes }: { readonly modes: ModeSwitch }) {
  const { mode, postLogin, authState, launchClassification } = useSyncExternalStore(modes.subscribe, modes.getState);
  useEffect(() => {
    if (mode === 'post-login') Keyboard.dismiss();
  }, [mode]);
  if (mode === 'reception') return <ReceptionApp />;
  if (mode !== 'party') return <SplashOverlay showLogo={mode === 'post-logout'} />;
  if (!launchClassification) return null;
  return (
    <PartyApp
      versionInfo={modes.versionInfo}
      launchClassification={launchClassification}
      authState={authState}
      postLogin={postLogin}
    />
  );
}

const styles = StyleSheet.create({ root: { flex: 1 } });
