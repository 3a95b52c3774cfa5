/** Rows, and what stands in them. */
import { useState } from 'react';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { Divider } from '@/shared/ui/controls/Divider';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { BADGE_SIZE_MAP, type BadgeSize, OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { PictureEditorContext, type PictureEditorProps } from '@/shared/ui/images/imageEditor';
import { IMAGES } from '@/shared/ui/images/pictures';
import { Panel, Row, Section } from './parts';

const BADGE_SIZES = Object.keys(BADGE_SIZE_MAP) as BadgeSize[];
const LONG = 'Donaudampfschifffahrtsgesellschaft am Landungssteg mit einer Terrasse zum Fluss';

export function Lists() {
  const [presses, setPresses] = useState(0);
  const press = () => setPresses((count) => count + 1);
  return (
    <>
      <Section title="Badges">
        <Row>
          {BADGE_SIZES.map((size) => (
            <OrvikBadge key={size} size={size} content={size === 'xxs' ? undefined : 8} />
          ))}
          <OrvikBadge content="99+" />
          <OrvikBadge content={0} color="brand" />
          <OrvikBadge content="New" color="success" variant="outline" />
          <OrvikBadge content="Expires today" color="warning" size="sm" />
          <OrvikBadge />
        </Row>
      </Section>
      <Section title="Rows">
        <Panel>
          <ListItem title="Payment methods" icon={{ name: 'card' }} value={`${presses} taps`} onPress={press} />
          <Divider color="secondary" />
          <ListItem title={LONG} subtitle={LONG} image={IMAGES.CARD_DEFAULT} value="1,234,567.89" onPress={press} />
          <Divider color="secondary" />
          <ListItem title={LONG} emoji="🇸🇬" chevronIcon={null} onPress={press} />
          <Divider color="secondary" />
          <ListItem
            title="Out of reach"
            subtitle="Not in this country"
            icon={{ name: 'location-2' }}
            disabled
            onPress={press}
          />
          <Divider color="secondary" />
          <ListItem title="Version" value="6.4.0" />
        </Panel>
      </Section>
      <Section title="Avatars">
        <Row>
          <Avatar text="Mei Ling Tan" />
          <Avatar text="王小明" size="lg" />
          <Avatar />
          <Avatar icon={{ name: 'place', color: 'tertiary' }} shape="rounded" />
          <Avatar source="https://nowhere.invalid/me.png" gender="f" size="xl" />
          <Avatar source="https://nowhere.invalid/brand.png" shape="square" size="sm" />
        </Row>
        <PictureEditorContext value={PretendedEditor}>
          <Row>
            <Avatar editable size="xxl" text="Mei Ling Tan" />
            <Avatar editable size="xl" source="https://nowhere.invalid/me.png" gender="m" />
            <Avatar editable size="lg" text="Mei" disabled />
          </Row>
        </PictureEditorContext>
      </Section>
    </>
  );
}

/** Removes at once what it is asked to change. */
function PretendedEditor({ children, onImageChange }: PictureEditorProps) {
  return children({ loading: false, showSourceSelection: () => onImageChange(null) });
}
