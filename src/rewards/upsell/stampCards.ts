/** A stamp card as sums need it: the person's own, or one that a brand names in the rules of a bag. */
import { getField, getText, getValue, objectsIn, type PlainObject, textsIn } from '@/core/util/objects';
import type { Reward } from '@/data/records/rewards/reward';
import { levelName, levelNumber } from '../rules/levels';
import { readStampRules, type StampRules } from '../rules/stampRules';
import type { StampLevel } from './bagStamps';

export interface StampCard {
  readonly id: string;
  readonly levels: readonly StampLevel[];
  readonly rules?: StampRules;
}

export const stampCardOf = (reward: Reward): StampCard => ({
  id: reward.id,
  rules: readStampRules(reward.qualifiers),
  levels: reward.levels.map((level, index) => ({
    number: levelNumber(level, index),
    name: levelName(reward, index) ?? '',
    image: level.images[level.imageNdx ?? 0]?.url || level.images[0]?.url || undefined,
    offerIds: [...(level.offerIds ?? [])],
    stamps: level.stamps.length,
    stamped: level.stamps.filter(({ stamped }) => stamped).length,
  })),
});

/** Pictures are addresses there, or records with one. */
function pictureOf({ images, imageNdx }: PlainObject): string | undefined {
  const addresses = (Array.isArray(images) ? images : []).map((image) =>
    typeof image === 'string' ? image : getText(image, 'url'),
  );
  return addresses[Number(imageNdx ?? 0)] || addresses[0];
}

/** What the rules of a bag say of stamps; nothing where they give none. */
export function stampCardIn(bag: unknown): StampCard | undefined {
  const reward = getField(bag, 'policy.reward', 'object');
  if (!reward) return undefined;
  return {
    id: getText(reward, 'id') ?? '',
    rules: readStampRules(reward.qualifiers),
    levels: objectsIn(getValue(reward, 'levels')).map((level, index) => ({
      number: getField(level, 'level', 'number') ?? index + 1,
      name: getText(level, 'name') ?? '',
      image: pictureOf(level),
      offerIds: textsIn(level.offerIds),
      stamps: objectsIn(level.stamps).length,
      stamped: objectsIn(level.stamps).filter(({ stamped }) => stamped === true).length,
    })),
  };
}
