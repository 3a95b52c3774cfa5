/** Everything that the app puts before people by itself; each opens at a press. */
import { useEffect } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import type { PermissionFeature } from '@/core/permissions/vocabulary';
import { useRealm } from '@/data/hooks/live';
import { CardModel } from '@/data/records/cards/card';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { facePicture } from '@/shared/ui/gallery/facePicture';
import { Section } from '@/shared/ui/gallery/parts';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { PermissionPrimerModal } from '../PermissionPrimerModal';
import { EngageZarbo } from '../popup/EngageZarbo';
import type { PopUp } from '../popup/popUp';
import { EngageRateAppDialog } from '../rating/EngageRateAppDialog';
import { insist, recommend } from '../updates/prompts';

const nothing = async (): Promise<void> => undefined;
const picture = (from: string, to: string): string => facePicture(from, to).source.uri;
const HOUR_MS = 3_600_000;

const OFFER: PopUp = {
  kind: 'offer',
  brand: { name: 'Morrowbean' },
  title: 'A cup on us',
  picture: picture('#b45309', '#431407'),
  amount: 1,
  value: 'S$5 off',
  issuedAt: new Date(Date.now() - 3 * HOUR_MS),
  buttons: [
    { text: 'View', onPress: nothing },
    { text: 'Later', onPress: nothing },
  ],
};
const STAMPS: PopUp = { ...OFFER, kind: 'reward', title: 'You got 3 new stamps', value: undefined, amount: 3 };

const POP_UPS: Readonly<Record<string, PopUp>> = {
  offer: OFFER,
  'long offers': {
    ...OFFER,
    brand: { name: 'Hafenrösterei am Fischmarkt und Söhne, Niederlassung Speicherstadt' },
    title: 'Twenty per cent off everything that you can carry home on a Tuesday afternoon in the rain',
    value: 'Nimm zwei, zahle eines',
    amount: 12,
  },
  'shared offer': { ...OFFER, sharer: { name: 'Kenji Arai' }, value: undefined },
  stamps: STAMPS,
  'many stamps': { ...STAMPS, amount: 9, title: 'You got 9 new stamps' },
  card: { ...OFFER, kind: 'card', contentId: 'c', masterId: 'm', title: undefined, value: undefined },
  'card with a gift': {
    ...OFFER,
    kind: 'card',
    contentId: 'c',
    masterId: 'm',
    title: undefined,
    value: undefined,
    welcomeOffer: { name: 'A flat white of the season, and a slice of cake', imageUrl: picture('#f59e0b', '#7c2d12') },
  },
  news: { ...OFFER, kind: 'other', title: undefined, value: undefined, buttons: [{ text: 'OK', onPress: nothing }] },
};

const showPopUp = (popUp: PopUp): unknown =>
  ModalManager.showModal({
    component: EngageZarbo,
    props: { popUp, onAnswer: () => undefined },
    renderModal: true,
    animationType: 'none',
    backdrop: false,
  });

const explain = (permission: PermissionFeature) =>
  PermissionPrimerModal.show({ permission, onGrant: () => undefined, onDismiss: () => undefined });

const PROMPTS: Readonly<Record<string, () => unknown>> = {
  notifications: () => explain('notifications'),
  location: () => explain('location'),
  contacts: () => explain('contacts'),
  rating: () =>
    ModalManager.showModal({
      component: EngageRateAppDialog,
      props: { minRating: 4, showFeedbackForm: true, redirectToStore: false, onAnswer: () => undefined },
    }),
  'new version': () => recommend('4.2.0'),
  'needed version': () => insist('5.0.0'),
};

export default function Engagement() {
  const database = useRealm();
  useEffect(() => {
    void globalI18nManager.init();
    database.write(() => {
      const images = [{ front: picture('#2F5D50', '#DCE6D2'), width: 640, height: 400 }];
      CardMasterModel.create(database, { id: 'm', name: 'Kettlewren', brand: { short: 'Kettlewren' }, images });
      CardModel.create(database, { id: 'c', masterId: 'm', personId: 'p', state: 'active' });
    });
  }, [database]);
  return (
    <>
      <Section title="Pop-ups">
        {Object.entries(POP_UPS).map(([name, popUp]) => (
          <OrvikButton key={name} size="sm" title={name} onPress={() => showPopUp(popUp)} />
        ))}
      </Section>
      <Section title="Prompts">
        {Object.entries(PROMPTS).map(([name, show]) => (
          <OrvikButton key={name} size="sm" title={name} onPress={() => void show()} />
        ))}
      </Section>
    </>
  );
}
