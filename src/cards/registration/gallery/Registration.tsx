/** What people see while they join a card. */
import { useEffect } from 'react';
import { View } from 'react-native';
import { CardEditToolbar, type CardEditToolbarProps } from '@/cards/editing/CardEditToolbar';
import { globalI18nManager } from '@/core/i18n/manager';
import { Section } from '@/shared/ui/gallery/parts';

const LOOKS: Readonly<Record<string, Partial<CardEditToolbarProps>>> = {
  ready: {},
  disabled: { isPrimaryDisabled: true },
  loading: { isPrimaryLoading: true },
  done: { isPrimaryLoading: true, isPrimarySuccess: true },
  delete: { showDeleteButton: true },
};

const ignore = () => undefined;

export default function Registration() {
  useEffect(() => void globalI18nManager.init(), []);
  return (
    <Section title="Toolbar">
      {Object.entries(LOOKS).map(([name, look]) => (
        <View key={name} style={{ height: 88 }}>
          <CardEditToolbar primaryButtonLabel="Join as member" onPrimaryPress={ignore} onBackPress={ignore} {...look} />
        </View>
      ))}
    </Section>
  );
}
