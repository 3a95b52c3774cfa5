/** The way to a picture of a person and to one of a card. */
import { useState } from 'react';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { EditableAvatar } from '@/shared/ui/controls/EditableAvatar';
import { Row, Section } from '@/shared/ui/gallery/parts';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { changeCardPicture } from '../imageEditor';
import { PictureEditing } from '../PictureEditing';

export default function Pictures() {
  const [uri, setUri] = useState<string>();
  const change = async () => {
    const answer = await changeCardPicture({ current: null });
    if (typeof answer === 'object') setUri(answer.uri);
  };
  return (
    <PictureEditing>
      <Section title="A person">
        <EditableAvatar size="xl" />
      </Section>
      <Section title="A card">
        <Row>
          <CachedImage source={uri ? { uri } : undefined} style={{ width: 320, height: 200 }} />
          <OrvikButton title="Another picture" onPress={change} />
        </Row>
      </Section>
    </PictureEditing>
  );
}
