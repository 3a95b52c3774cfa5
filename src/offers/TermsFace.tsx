/** The small print. A tap anywhere turns the card back, except on a link. */
import { useMemo } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { HtmlView } from '@/shared/ui/html/HtmlView';
import type { FlipTouch } from '@/shared/ui/motion/flipGeometry';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FaceTitle } from './cardBody/FaceTitle';
import { usePaper } from './cardBody/paper';

interface TermsFaceProps {
  readonly title: string;
  readonly description?: string;
  readonly terms: string;
  readonly width: number;
  readonly onTurn: (touch?: FlipTouch) => void;
}

export function TermsFace({ title, description, terms, width, onTurn }: TermsFaceProps) {
  const { t } = useTranslation();
  const { colors, spacing, fontSize } = useTheme();
  const small = fontSize.caption2;
  const { ink } = usePaper() ?? {};
  const color = ink ?? colors.text.secondary;
  const base = useMemo(() => ({ fontSize: small, lineHeight: small * 1.5, color }), [small, color]);
  return (
    // Screen readers and keys have the button below.
    <Pressable accessible={false} tabIndex={-1} onPress={onTurn} style={styles.face}>
      <View style={[styles.face, { padding: spacing.xl, gap: spacing.md }]}>
        <FaceTitle text={title} />
        <ScrollView style={styles.face} showsVerticalScrollIndicator={false} alwaysBounceVertical={false}>
          <Pressable accessible={false} tabIndex={-1} onPress={onTurn} style={{ gap: spacing.md }}>
            {description ? (
              <OrvikText size="body2" color={color}>
                {description}
              </OrvikText>
            ) : null}
            {terms ? (
              <HtmlView
                html={terms}
                width={width - 2 * spacing.xl}
                baseStyle={base}
                linkBehavior="inapp"
                presentationStyle="modal"
              />
            ) : (
              <OrvikText size="body2" color={color}>
                {t('offer.front.noTerms')}
              </OrvikText>
            )}
          </Pressable>
        </ScrollView>
        <OrvikButton variant="clear" color={ink ?? 'secondary'} title={t('buttons.back')} onPress={onTurn} />
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({ face: { flex: 1 } });
