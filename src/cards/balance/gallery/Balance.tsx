/** The editor of a card's balance as its sheet shows it, with little and with much on the card. */
import { View } from 'react-native';
import { Section } from '@/shared/ui/gallery/parts';
import { BalanceEditor } from '../BalanceEditor';

const EXAMPLES = [
  { currentBalance: 36.5, currencyCode: 'SGD', symbol: 'S$' },
  { currentBalance: 1234567, currencyCode: 'JPY' },
];

export default function Balance() {
  return EXAMPLES.map((example) => (
    <Section key={example.currencyCode} title={example.currencyCode}>
      <View style={{ marginHorizontal: -16 }}>
        <BalanceEditor {...example} cardId="" onClose={() => undefined} safeAreaBottomInset={0} />
      </View>
    </Section>
  ));
}
