/** What people see while they join a card. */
import { useEffect } from 'react';
import { View } from 'react-native';
import { CardEditToolbar, type CardEditToolbarProps } from '@/cards/editing/CardEditToolbar';
import { facePicture } from '@/cards/gallery/facePicture';
import { globalI18nManager } from '@/core/i18n/manager';
import { Section } from '@/shared/ui/gallery/parts';
import { ZarboStage, type ZarboStageProps } from '../invitation/ZarboStage';

const LOOKS: Readonly<Record<string, Partial<CardEditToolbarProps>>> = {
  ready: {},
  disabled: { isPrimaryDisabled: true },
  loading: { isPrimaryLoading: true },
  done: { isPrimaryLoading: true, isPrimarySuccess: true },
  delete: { showDeleteButton: true },
};

const ignore = () => undefined;

const BRAND = { name: 'Hafenrösterei am Fischmarkt und Söhne' };
const OFFER = {
  name: 'A first cup on us and a slice of the cake of the day',
  imageUrl: facePicture('#4B2A1E', '#B97442').source.uri,
};
const INVITATIONS: Readonly<Record<string, Partial<ZarboStageProps>>> = {
  brand: { onDecline: ignore, timestamp: '2 d' },
  'long offer': { onDecline: ignore, welcomeOffer: OFFER },
  'shared, no way out': { sharer: { name: 'Kenji Arai' }, timestamp: '2 d' },
};

export default function Registration() {
  useEffect(() => void globalI18nManager.init(), []);
  return (
    <>
      <Section title="Invitation">
        {Object.entries(INVITATIONS).map(([name, look]) => (
          <View key={name} style={{ backgroundColor: '#FFFFFF' }}>
            <ZarboStage brand={BRAND} cardSlotWidth={240} onAccept={ignore} {...look} />
          </View>
        ))}
      </Section>
      <Section title="Toolbar">
        {Object.entries(LOOKS).map(([name, look]) => (
          <View key={name} style={{ height: 88 }}>
            <CardEditToolbar
              primaryButtonLabel="Join as member"
              onPrimaryPress={ignore}
              onBackPress={ignore}
              {...look}
            />
          </View>
        ))}
      </Section>
    </>
  );
}
