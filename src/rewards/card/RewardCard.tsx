/** One level of a stamp card, which turns over to its terms. */

import { memo, useEffect, useMemo } from 'react';
import Animated from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OFFER_BORDER_RADIUS_KEY } from '@/offers/cardMeasures';
import { SolidFace } from '@/offers/SolidFace';
import { TermsFace } from '@/offers/TermsFace';
import type { FlipTouch } from '@/shared/ui/motion/flipGeometry';
import { useFlip } from '@/shared/ui/motion/useFlip';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { RecordTheme } from '@/shared/ui/theme/RecordTheme';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { levelDescription, levelName, levelTerms } from '../rules/levels';
import { type LevelProps, RewardFront } from './RewardFront';

export const RewardCard = memo(function RewardCard(props: LevelProps) {
  const { reward, levelIndex, width, height, isActive } = props;
  const { instance } = reward;
  const { t } = useTranslation();
  const { shadow, borderRadius } = useTheme();
  const flip = useFlip({ resetKey: `${instance.id}:${levelIndex}` });
  const { isFlipped, flipToBack, flipToFront } = flip;
  const turns = useMemo(
    () => ({
      toTerms: (touch?: FlipTouch) => flipToBack(touch, width),
      toFront: (touch?: FlipTouch) => flipToFront(touch, width),
    }),
    [flipToBack, flipToFront, width],
  );
  // Whoever comes back to a page finds the stamps.
  useEffect(() => {
    if (!isActive && isFlipped) flipToFront();
  }, [isActive, isFlipped, flipToFront]);
  return (
    <Animated.View
      style={[
        { width, height, borderRadius: borderRadius[OFFER_BORDER_RADIUS_KEY] },
        shadowStyle(shadow.secondary),
        flip.scaleAnimatedStyle,
      ]}
    >
      <RecordTheme record={instance}>
        <Animated.View {...flip.frontProps} style={[FIXED_POSITION, flip.frontAnimatedStyle]}>
          <SolidFace>
            <RewardFront {...props} onTurn={turns.toTerms} />
          </SolidFace>
        </Animated.View>
        <Animated.View {...flip.backProps} style={[FIXED_POSITION, flip.backAnimatedStyle]}>
          <SolidFace>
            {isActive ? (
              <TermsFace
                title={levelName(instance, levelIndex) ?? t('rewards.card.fallbackName')}
                description={levelDescription(instance, levelIndex)}
                terms={levelTerms(instance, levelIndex) ?? ''}
                width={width}
                onTurn={turns.toFront}
              />
            ) : null}
          </SolidFace>
        </Animated.View>
      </RecordTheme>
    </Animated.View>
  );
});
RewardCard.displayName = 'RewardCard';
