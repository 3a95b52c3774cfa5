/** The app's own pictures and the signs of ways to pay. */
import { StyleSheet } from 'react-native';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { PAYMENT_CARD_BRAND, PAYMENT_METHODS } from '@/shared/ui/images/paymentSigns';
import { IMAGES } from '@/shared/ui/images/pictures';
import { Row, Section } from './parts';

const { CARD_ASPECT_RATIO: _ratio, ...PICTURES } = IMAGES;

export function Pictures() {
  const signs = new Set(Object.values({ ...PAYMENT_METHODS, ...PAYMENT_CARD_BRAND }).map((sign) => sign?.icon));
  return (
    <Section title="Pictures">
      <Row>
        {Object.entries(PICTURES).map(([name, source]) => (
          <CachedImage
            key={name}
            source={source}
            resizeMode="contain"
            accessibilityLabel={name}
            style={styles.picture}
          />
        ))}
      </Row>
      <Row>
        {[...signs].map((source) => (
          <CachedImage key={source} source={source} resizeMode="contain" style={styles.sign} />
        ))}
      </Row>
    </Section>
  );
}

const styles = StyleSheet.create({
  picture: { width: 88, height: 64 },
  sign: { width: 48, height: 30 },
});
