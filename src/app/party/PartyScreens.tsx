/** Everything that the signed-in mode draws, loaded when somebody is signed in. */
import { createElement, type ReactNode } from 'react';
import { useAfterDrawing } from '@/core/util/idle';
import type { AuthRecord } from '@/data/auth/authState';
import type { Database } from '@/platform/database/types';
import { launchSplash } from '@/platform/splash';
import { PartyNavigator } from '../navigation/PartyNavigator';
import { areas } from './areas/list';
import { Holds } from './Holds';
import { PartyProviders } from './PartyProviders';

const FIRST_ROUTE = { routes: [{ name: 'MainApp', key: 'mainapp-default' }], index: 0 };

interface PartyScreensProps {
  readonly database: Database;
  readonly authState: AuthRecord;
}

export function PartyScreens({ database, authState }: PartyScreensProps) {
  return (
    <>
      <PartyProviders realm={database} authState={authState}>
        <Around>
          <PartyNavigator initialState={FIRST_ROUTE} onNavigationReady={launchSplash.hide} />
        </Around>
        <Beside />
      </PartyProviders>
      <Holds />
    </>
  );
}

function Around({ children }: { readonly children: ReactNode }) {
  return areas.reduceRight((inner, [, area]) => {
    const Outer = area.around?.();
    return Outer ? createElement(Outer, null, inner) : inner;
  }, children);
}

/** Nothing of it is seen at first, and some of it reads all records: the first screen goes before. */
function Beside() {
  const isDrawn = useAfterDrawing(true);
  if (!isDrawn) return null;
  return areas.map(([name, area]) => {
    const Component = area.beside?.();
    return Component && <Component key={name} />;
  });
}
