/** What is wrong with an entry, said where it stands and to those who listen. */

import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface ErrorLineProps {
  readonly text: string | null;
  readonly color?: ComponentProps<typeof OrvikText>['color'];
}

export function ErrorLine({ text, color = 'error' }: ErrorLineProps) {
  const { spacing } = useTheme();
  return (
    <Announced words={text}>
      {text ? (
        <View style={[styles.line, { gap: spacing.xs }]}>
          <OrvikIcon name="report" type="material" size="title1" color={color} accessible={false} aria-hidden />
          <OrvikText size="body1" color={color} weight="600" numberOfLines={2} adjustsFontSizeToFit style={styles.text}>
            {text}
          </OrvikText>
        </View>
      ) : null}
    </Announced>
  );
}

const styles = StyleSheet.create({ line: { flexDirection: 'row', alignItems: 'center' }, text: { flex: 1 } });
