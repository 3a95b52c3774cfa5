/** What the brand gets from the person's profile: one line, which unfolds into all of it. */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Accordion } from '@/forms/fields/Accordion';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { Divider } from '@/shared/ui/controls/Divider';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { SharedField } from './sharedFields';
import type { RegistrationForm } from './useRegistrationForm';

type Props = Pick<RegistrationForm, 'sharedFields' | 'person'>;

export function ProfileBlock({ sharedFields, person }: Props) {
  const { colors, borderRadius, spacing } = useTheme();
  const [isOpen, setOpen] = useState(false);
  if (sharedFields.length === 0) return null;
  return (
    <Accordion
      bounce
      isExpanded={isOpen}
      header={<Summary person={person} isOpen={isOpen} onPress={() => setOpen(!isOpen)} />}
      style={{ backgroundColor: colors.background.grouped, borderRadius: borderRadius.lg }}
    >
      <Divider />
      <View style={{ paddingHorizontal: spacing.lg, paddingVertical: spacing.sm }}>
        {sharedFields.map(({ key, label, value }, index) => (
          <View key={key}>
            {index > 0 ? <Divider color="tertiary" /> : null}
            <ProfileDataRow label={label} value={value} />
          </View>
        ))}
      </View>
    </Accordion>
  );
}

interface SummaryProps extends Pick<Props, 'person'> {
  readonly isOpen: boolean;
  readonly onPress: () => void;
}

function Summary({ person: { gender, imageUrl }, isOpen, onPress }: SummaryProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      aria-expanded={isOpen}
      onPress={onPress}
      style={[styles.row, { gap: spacing.md, padding: spacing.md, minHeight: size.m56 }]}
    >
      <Avatar
        size="xs"
        source={imageUrl}
        icon={{ name: gender === 'f' ? 'member-female' : 'member-male', type: 'tesvo' }}
      />
      <OrvikText size="body1" numberOfLines={2} adjustsFontSizeToFit style={styles.fill}>
        {t('cardEdit.form.usingOrvikProfile')}
      </OrvikText>
      <OrvikIcon name={isOpen ? 'expand_less' : 'chevron_right'} type="material" color="secondary" />
    </Pressable>
  );
}

function ProfileDataRow({ label, value }: Omit<SharedField, 'key'>) {
  const { spacing } = useTheme();
  return (
    <View accessible style={[styles.row, { gap: spacing.sm, paddingVertical: spacing.sm }]}>
      <SelectMark type="circleCheck" isSelected size="caption2" />
      <OrvikText size="caption2" style={styles.fill}>
        {label}
      </OrvikText>
      <OrvikText size="caption2" color="secondary" style={styles.value}>
        {value}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  value: { maxWidth: '72%', textAlign: 'right' },
});
