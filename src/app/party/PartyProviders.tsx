import type { ReactNode } from 'react';
import { Flights } from '@/app/Flights';
import { ModeProviders } from '@/app/ModeProviders';
import type { AuthRecord } from '@/data/auth/authState';
import { store } from '@/data/store/store';
import type { Database } from '@/platform/database/types';

interface PartyProvidersProps {
  readonly realm: Database;
  readonly authState?: AuthRecord;
  readonly children?: ReactNode;
}

export function PartyProviders({ realm, ...rest }: PartyProvidersProps) {
  return <ModeProviders database={realm} store={store} flights={<Flights />} {...rest} />;
}
