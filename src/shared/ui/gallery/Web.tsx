/** The gallery's web pages: the browser, terms to agree to, and a page that can't be reached. */

import { useState } from 'react';
import { app } from '@/core/device/deviceFacts';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { buildSettings } from '@/core/settings/buildSettings';
import { addressOf } from '@/platform/address';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { Section } from './parts';

const TERMS = `${buildSettings.apiHost}/terms/morrowbean.html`;

export default function Web() {
  const [answer, setAnswer] = useState('none yet');
  useEventSubscription(Events.AGREEMENT_RESULT, ({ result }) => setAnswer(result));
  const agree = (url: string) =>
    showBrowser({
      url: addressOf(url),
      title: 'Terms',
      toolbar: { preset: 'agreement', agreementId: 'terms', mustRead: true },
    });
  return (
    <Section title="Web pages">
      <OrvikButton title="Browser" onPress={() => showBrowser({ url: addressOf(TERMS), title: app.id })} />
      <OrvikButton title="Long terms" onPress={() => agree(TERMS)} />
      <OrvikButton title="Short terms" onPress={() => agree(TERMS.replace('morrowbean', 'umaroku'))} />
      <OrvikButton title="Out of reach" onPress={() => showBrowser({ url: addressOf('file:///nowhere.html') })} />
      <OrvikText>{`Answer: ${answer}`}</OrvikText>
    </Section>
  );
}
