/** What people see while they join a card. */
import { useEffect } from 'react';
import { View } from 'react-native';
import { CardEditToolbar, type CardEditToolbarProps } from '@/cards/formScreen/CardEditToolbar';
import { globalI18nManager } from '@/core/i18n/manager';
import { facePicture } from '@/shared/ui/gallery/facePicture';
import { Section } from '@/shared/ui/gallery/parts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { JoinCard } from '../flow/JoinCard';
import { useJoinLayout } from '../flow/useJoinLayout';
import { FormFrame } from '../form/FormFrame';
import { GiftBlock } from '../form/GiftBlock';
import { ProfileBlock } from '../form/ProfileBlock';
import { ZarboStage, type ZarboStageProps } from '../invitation/ZarboStage';

const LOOKS: Readonly<Record<string, Partial<CardEditToolbarProps>>> = {
  ready: {},
  disabled: { isPrimaryDisabled: true },
  loading: { isPrimaryLoading: true },
  silent: { isPrimaryLoading: true, longWaitNote: 'Still no answer. You can go back.' },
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
      <Section title="Form">
        <View style={{ height: 620 }}>
          <FormBelowCard />
        </View>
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

const FACE = {
  id: 'card',
  image: { ...facePicture('#2F5D50', '#DCE6D2'), irregularShape: false, transparency: false },
};

function FormBelowCard() {
  const layout = useJoinLayout();
  const face = { ...FACE, image: { ...FACE.image, fitMode: 'contain' as const } };
  return (
    <>
      <FormFrame layout={layout} brandName={BRAND.name} footer={null}>
        <GiftBlock offer={OFFER} />
        <ProfileBlock person={{ gender: 'f' }} sharedFields={[{ key: 'name', label: 'Name', value: 'Mira Tan' }]} />
      </FormFrame>
      <View style={{ position: 'absolute', top: layout.formCardBoxTop, alignSelf: 'center' }}>
        <JoinCard stage="form" layout={layout} data={face} formMode={useTheme().mode} />
      </View>
    </>
  );
}
