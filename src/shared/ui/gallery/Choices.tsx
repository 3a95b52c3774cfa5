/** Everything that small things are chosen with, and the marks that say so. */
import { useState } from 'react';
import { View } from 'react-native';
import { OrvikChip } from '@/shared/ui/controls/OrvikChip';
import { OrvikChipList } from '@/shared/ui/controls/OrvikChipList';
import { OrvikSegmentedControl } from '@/shared/ui/controls/OrvikSegmentedControl';
import { type MarkType, SelectMark } from '@/shared/ui/controls/SelectMark';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Row, Section } from './parts';

const MODES = [
  { id: 'custom', label: 'Custom' },
  { id: '24hours', label: 'All day' },
  { id: 'closed', label: 'Closed' },
];
const WAYS = [
  { id: 'walk', icon: { name: 'directions-walk' } },
  { id: 'bus', icon: { name: 'directions-bus' }, label: 'Straßenbahnhaltestelle' },
  { id: 'car', icon: { name: 'car', position: 'right' }, label: 'Car' },
] as const;
const TOPICS = ['All', 'Coffee', 'Groceries', 'Lebensmittelgeschäfte', 'Travel', 'Books', 'Health and beauty'];
const EXTRAS = [
  { id: 1, label: 'Vegan', icon: { name: 'favorite' } },
  { id: 2, label: 'Hot', tip: '+0.50', icon: { name: 'hotdrink' } },
  { id: 3, label: 'Cold', icon: { name: 'colddrink', position: 'right' } },
] as const;
const MARKS: readonly MarkType[] = ['checkbox', 'circleCheck', 'radio'];

export function Choices() {
  const { spacing } = useTheme();
  const [mode, setMode] = useState('custom');
  const [way, setWay] = useState<string>('bus');
  const [topics, setTopics] = useState<readonly string[]>(['Coffee']);
  const [extras, setExtras] = useState<readonly (typeof EXTRAS)[number][]>([]);
  return (
    <>
      <Section title="Segments">
        <OrvikSegmentedControl options={MODES} value={mode} onChange={setMode} />
        <OrvikSegmentedControl options={WAYS} value={way} onChange={setWay} color="brand" />
        <OrvikSegmentedControl options={MODES} value="closed" disabled />
      </Section>
      <Section title="Chips">
        <OrvikChipList
          data={TOPICS}
          selectedItems={topics}
          onSelectionChange={setTopics}
          renderChip={(topic, selected, onPress) => (
            <OrvikChip
              variant="text"
              textSize="body1"
              label={topic}
              selected={selected}
              selectedStyle={{ fontWeight: 'bold' }}
              onPress={onPress}
            />
          )}
          style={{ marginHorizontal: -spacing.lg }}
        />
        <OrvikChipList
          data={EXTRAS}
          selectionMode="multiple"
          selectedItems={extras}
          onSelectionChange={(chosen) => setExtras(chosen.filter((extra) => typeof extra === 'object'))}
          renderChip={({ id: _, ...extra }, selected, onPress) => (
            <OrvikChip {...extra} selected={selected} onPress={onPress} />
          )}
          style={{ marginHorizontal: -spacing.lg }}
        />
        <Row>
          <OrvikChip label="Chosen" icon={{ name: 'check' }} selected onPress={() => undefined} />
          <OrvikChip label="Full" icon={{ name: 'check' }} compact={false} onPress={() => undefined} />
          <OrvikChip label="Gone" color="error" selected disabled onPress={() => undefined} />
          <OrvikChip label="Sold out" disabled onPress={() => undefined} />
        </Row>
      </Section>
      <Section title="Marks">
        <Marks />
      </Section>
    </>
  );
}

function Marks() {
  const [isSelected, select] = useState(true);
  return (
    <View style={{ gap: useTheme().spacing.md }}>
      {MARKS.map((type) => (
        <Row key={type}>
          <SelectMark type={type} isSelected={isSelected} />
          <SelectMark type={type} isSelected={!isSelected} />
          <SelectMark type={type} isSelected={isSelected} color="primary" size="heading3" />
          <SelectMark type={type} isSelected={isSelected} color="success" size={32} />
          <SelectMark type={type} isSelected={isSelected} color="#a3165a" />
          <SelectMark type={type} isSelected disabled />
          <OrvikText onPress={() => select(!isSelected)}>{type}</OrvikText>
        </Row>
      ))}
    </View>
  );
}
