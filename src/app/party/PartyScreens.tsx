/** Everything that the signed-in mode draws, loaded when somebody is signed in. */
import { useEffect } from 'react';
import type { AuthRecord } from '@/data/auth/authState';
import type { Database } from '@/platform/database/types';
import { launchSplash } from '@/platform/splash';
import { PictureEditorContext } from '@/shared/ui/images/imageEditor';
import { useAppBadgeSync } from '../background/badge';
import { PictureChooserEditor } from '../interim/pictureEditor';
import { createRegistrationHost } from '../interim/registrationHost';
import { PartyNavigator } from '../navigation/PartyNavigator';
import { useEngagement, usePaymentMethodSetup, usePaymentRecoveryListener } from '../services/pending';
import { Holds } from './Holds';
import { PartyProviders } from './PartyProviders';

const FIRST_ROUTE = { routes: [{ name: 'MainApp', key: 'mainapp-default' }], index: 0 };

interface PartyScreensProps {
  readonly database: Database;
  readonly authState: AuthRecord;
}

export function PartyScreens({ database, authState }: PartyScreensProps) {
  usePaymentMethodSetup();
  usePaymentRecoveryListener();
  return (
    <>
      <PartyProviders realm={database} authState={authState}>
        <PictureEditorContext value={PictureChooserEditor}>
          <PartyNavigator initialState={FIRST_ROUTE} onNavigationReady={launchSplash.hide} />
        </PictureEditorContext>
        <AppBadgeSyncEffect />
        <EngagementHost />
      </PartyProviders>
      <Holds />
    </>
  );
}

function EngagementHost() {
  useEngagement({ enabled: true });
  useEffect(() => {
    const host = createRegistrationHost();
    return () => host.dispose();
  }, []);
  return null;
}

function AppBadgeSyncEffect() {
  useAppBadgeSync();
  return null;
}
