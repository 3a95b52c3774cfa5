/** What a brand writes, well formed and otherwise. */
import { useWindowSize } from '@/platform/windowSize';
import { HtmlView } from '@/shared/ui/html/HtmlView';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Panel, Section } from './parts';

const TERMS = `
<h1>Terms of the stamp card</h1>
<p>One stamp for each cup. <b>Twelve stamps</b> are a coffee, in <i>every</i> store that takes part.
Ask at <a href="tel:+6561234567">+65 6123 4567</a> or read <a href="https://brand.example/terms">all the terms</a>.</p>
<h2>What does not count</h2>
<ul><li>Vouchers and gift cards</li><li>Donaudampfschifffahrtsgesellschaftskapitänsmützen, however long they are</li></ul>
<h3>Small print</h3><ol><li>Until the end of <u>next month</u><li>Once a person</ol>
<p>An open tag <b>ends somewhere`;

export function Html() {
  const { spacing, colors } = useTheme();
  const width = useWindowSize().width - 4 * spacing.lg;
  return (
    <Section title="HTML">
      <Panel>
        <HtmlView html={TERMS} width={width} presentationStyle="modal" />
        <HtmlView
          html="<p>Smaller and <a href='mailto:a@b.example'>quieter</a></p>"
          width={width}
          baseStyle={{ fontSize: 13, color: colors.text.secondary }}
        />
      </Panel>
    </Section>
  );
}
