/** The gallery's mini-apps: a page of a brand under its toolbar, and one that can't be reached. */
import { useState } from 'react';
import { View } from 'react-native';
import { buildSettings } from '@/core/settings/buildSettings';
import { Section } from '@/shared/ui/gallery/parts';
import { AppletWebView } from '../page/AppletWebView';
import { AppletToolbar } from '../screen/AppletToolbar';

const nothing = () => undefined;
const PAGE = `${buildSettings.apiHost}/sites/umaroku/queue`;

export default function Applets() {
  const [bagQuantity, setBagQuantity] = useState(3);
  const buttons = { onBack: nothing, onClose: nothing, onRefresh: nothing, onHideToolbar: nothing };
  const addToBag = () => setBagQuantity((quantity) => quantity + 1);
  return (
    <>
      <Section title="A page of a brand">
        <View style={{ height: 480 }}>
          <AppletWebView source={{ uri: PAGE }} widgetId="gallery" title="The line" />
        </View>
        <AppletToolbar
          canGoBack={false}
          isScrollable
          {...buttons}
          onHome={nothing}
          onBagPress={addToBag}
          bagQuantity={bagQuantity}
        />
      </Section>
      <Section title="Not there">
        <View style={{ height: 320 }}>
          <AppletWebView source={{ uri: 'file:///nowhere.html' }} widgetId="gallery-failed" />
        </View>
        <AppletToolbar canGoBack isScrollable={false} {...buttons} onBagPress={addToBag} bagQuantity={120} />
      </Section>
    </>
  );
}
