/** Messages as cards of a feed: with pictures and without, and with the words that are hardest to fit. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { type PartyServices, setPartyServices } from '@/core/services';
import { useRealm } from '@/data/hooks/live';
import type { Row } from '@/data/records/base/rows';
import { MessageModel } from '@/data/records/message';
import { useWindowSize } from '@/platform/windowSize';
import { Section } from '@/shared/ui/gallery/parts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { coverWidthIn } from '../coverWidth';
import { MessageCoverCard } from '../MessageCoverCard';

const HOUR = 3_600_000;
const ago = (hours: number): Date => new Date(Date.now() - hours * HOUR);

const picture = (from: string, to: string): string => {
  const stops = `<stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/>`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="720" height="480"><linearGradient id="g" x2="1" y2="1">${stops}</linearGradient><rect width="100%" height="100%" fill="url(#g)"/><circle cx="520" cy="170" r="110" fill="#fff" opacity=".25"/></svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
};
const page = (param: object) => ({ html: 'https://brand.example/page.html', param });

const MESSAGES: Readonly<Record<string, Row>> = {
  story: {
    kind: 'discover',
    subject: 'Five walks for a wet weekend',
    preview: picture('#1F5C57', '#9AD0C2'),
    sender: { name: 'Tidewick' },
    cover: page({ dimension: { width: 360, height: 240 } }),
    _liked: true,
    when: { sent: ago(3) },
  },
  long: {
    kind: 'message',
    subject: 'Donaudampfschifffahrtsgesellschaftskapitänsmütze und alles, was sonst noch dazugehört',
    preview: picture('#7A1F3D', '#F0A35E'),
    sender: { name: 'The Lantern Hall Society of Friends' },
    body: page({ styles: { backgroundColor: '#F4E3D0' } }),
    when: { sent: ago(30) },
  },
  plain: { kind: 'receipt', subject: 'Receipt: S$ 1,234,567.89', sender: { name: '' }, when: { sent: ago(9000) } },
};

export default function Messages() {
  const database = useRealm();
  const { spacing } = useTheme();
  const width = coverWidthIn(useWindowSize().width);
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    setPartyServices({ messageRepository: { setLiked: async () => undefined } } as unknown as PartyServices);
    database.write(() => {
      for (const [id, row] of Object.entries(MESSAGES)) {
        const usual = { templateId: id, cover: {}, body: {}, globalize: { default: 'en' } };
        MessageModel.create(database, { ...usual, ...row, id, createdAt: ago(1) });
      }
    });
    setReady(true);
  }, [database]);
  return (
    <Section title="Messages">
      <View style={{ gap: spacing.xl }}>
        {isReady
          ? Object.keys(MESSAGES).map((id) => <MessageCoverCard key={id} messageId={id} effectiveWidth={width} />)
          : null}
      </View>
    </Section>
  );
}
