/** Loads the pictures of cards, messages, offers and rewards as their records arrive, before anybody looks at them. */
import { preloadWalletPictures } from '@/cards/walletPictures';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { getText } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import {
  selectMessagePreviewImageUrl,
  selectOfferListImageUrl,
  selectRewardSpotlightHeroImageUrl,
} from '@/data/records/pictures';
import type { Stored } from '@/platform/database/types';
import type { CacheProfile } from '@/platform/imageCache/types';
import { preloadImages } from '@/shared/ui/images/preloadImages';
import type { RecordType } from '@/widgets/kinds';
import { queryOf } from '@/widgets/onCards';

const log = logger('ImageWarmup');

interface Kind {
  readonly models: readonly string[];
  readonly events: readonly string[];
  readonly idField: string;
  /** Of one record, or of all. */
  readonly warm: (id?: string) => void;
}

function kindsFor(load: (url: string | undefined, profile: CacheProfile) => void): readonly Kind[] {
  const database = DatabaseManager.getInstance();
  const warmOf =
    <T extends object>(type: RecordType, pictureOf: (record: Stored<T>) => string | undefined, profile: CacheProfile) =>
    (id?: string) => {
      const all = database.objects<T>(type);
      const shown = all.filtered(queryOf(type, 'shown'), new Date()).filtered('cardId != null');
      for (const record of id ? all.filtered('id == $0', id) : shown) load(pictureOf(record), profile);
    };
  return [
    {
      models: ['Card', 'CardMaster'],
      events: [Events.CARD_CREATED, Events.CARD_UPDATED],
      idField: 'cardId',
      warm: preloadWalletPictures,
    },
    {
      models: ['Message'],
      events: [Events.MESSAGE_CREATED, Events.MESSAGE_UPDATED],
      idField: 'messageId',
      warm: warmOf('Message', selectMessagePreviewImageUrl, 'immutable'),
    },
    {
      models: ['Offer'],
      events: [Events.OFFER_CREATED, Events.OFFER_UPDATED],
      idField: 'offerId',
      warm: warmOf('Offer', selectOfferListImageUrl, 'web'),
    },
    {
      models: ['Reward'],
      events: [Events.REWARD_CREATED, Events.REWARD_UPDATED],
      idField: 'rewardId',
      warm: warmOf('Reward', selectRewardSpotlightHeroImageUrl, 'immutable'),
    },
  ];
}

/** Returns what ends it. */
export function startImageWarmup({ eventEmitter }: Pick<PartyServices, 'eventEmitter'>): () => void {
  const submitted = new Set<string>();
  const kinds = kindsFor((uri, cacheProfile) => {
    if (!uri || submitted.has(uri)) return;
    submitted.add(uri);
    preloadImages([{ source: { uri }, cacheProfile, priority: 'normal' }]);
  });
  const warm = ({ warm: run, idField }: Kind, id?: string) => {
    try {
      run(id);
    } catch (cause) {
      log.warn('Pictures are not loaded ahead', { [idField]: id }, cause);
    }
  };
  const releases = [
    eventEmitter.on(Events.SYNC_MODEL_COMPLETED, ({ success, models }) => {
      if (success !== true) return;
      for (const kind of kinds) if (kind.models.some((model) => models?.includes(model))) warm(kind);
    }),
    ...kinds.flatMap((kind) =>
      kind.events.map((event) =>
        eventEmitter.on(event, (data: unknown) => {
          const id = getText(data, kind.idField);
          if (id) warm(kind, id);
        }),
      ),
    ),
  ];
  return () => {
    for (const release of releases) release();
  };
}
