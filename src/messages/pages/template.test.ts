import { type PageConstants, placeFiles, renderPage } from './template';

const constants = {
  DEVICE: { WIDTH: 390 },
  LANGUAGE: 'ja',
  PAGE_SCALE: 360 / 320,
  CONTENT: { language: 'ja', param: { title: 'Tea & <Toast>', none: null } },
  PERSON: { id: 'mia' },
  DATA: { personalize: { name: 'Mia', both: 'brand' }, localStates: { both: 'own' } },
} as unknown as PageConstants;

it.each([
  ['<%= CONTENT.param.title %>', 'Tea &amp; &lt;Toast&gt;'],
  ['<%- CONTENT.param.title %>', 'Tea & <Toast>'],
  ['<%= WIDTH %>/<%= DEVICE.WIDTH %>/<%= constants.LANGUAGE %>', '390/390/ja'],
  ['[<%= CONTENT.param.none %>|<%= CONTENT.param.none.more %>|<%= LANGUAGE.more %>|<%= nothing %>]', '[null|||]'],
  ['<%- Math.floor(10 * PAGE_SCALE * 100) / 100 %>px', '11.25px'],
  ["<%- (constants.CONTENT ? constants.CONTENT.language : constants.LANGUAGE) || constants.LANGUAGE || 'en' %>", 'ja'],
  ['<% if (a) {\n %>one<% } else { %>two<% } %>', 'onetwo'],
  ['<%= steal(PERSON.id) %>', ''],
])('fills %s', (page, expected) => {
  expect(renderPage(page, constants)).toBe(expected);
});

it.each(['<%= ', '<% ', '{{{', '{{'])('reads a page of %s that never ends in no time', (tag) => {
  const startedAt = performance.now();
  renderPage(`${tag.repeat(10_000)}${' '.repeat(10_000)}`, constants);
  expect(performance.now() - startedAt).toBeLessThan(2000);
});

/** What the page's own scripts find, as a browser runs them. */
function globalsOf(page: string): { $const: typeof constants; $data: Record<string, unknown> } {
  const [, script = ''] = /<script>(.*?)<\/script>/s.exec(page) ?? [];
  const window = {} as ReturnType<typeof globalsOf>;
  new Function('window', script)(window);
  return window;
}

it('hands the person’s data to the page’s scripts, whatever is in it', () => {
  const name = '$& `$1` {{ LANGUAGE }} </SCRIPT><!-- <script> \u2028 \'"';
  const page = renderPage('<head></head><body></body>', {
    ...constants,
    DATA: { personalize: { name, both: 1 }, localStates: { both: 2 } },
  });
  expect(page).toMatch(/^<head><meta name="viewport".*<style>.*<script>.*<\/script>\n<\/head><body><\/body>$/s);
  expect(page.match(/<\/?script/gi)).toHaveLength(2);
  expect(globalsOf(page)).toMatchObject({
    $const: { LANGUAGE: 'ja', PERSON: { id: 'mia' } },
    $data: { name, both: 2 },
  });
  expect(renderPage('<head><meta name="viewport"></head>', constants).match(/viewport/g)).toHaveLength(1);
});

it('looks for the files of a page that stays with its server where it came from', () => {
  expect(renderPage('<head lang="en"></head>', constants, 'https://a.test/b/')).toContain(
    '<head lang="en"><base href="https://a.test/b/">',
  );
});

it('finds each file by its whole name', () => {
  const addresses = new Map([
    ['app.js', 'file:///here/app.js'],
    ['app.json', 'https://a.test/app.json?v=$1'],
    ['a+b.png', 'file:///here/a+b.png'],
  ]);
  const page = '"../r/app.js" "../r/app.json" "../r/a+b.png" "../r/app.js.map" "../s/app.js?v=2" "app.js"';
  expect(placeFiles(page, ['../r/', '../s/'], addresses)).toBe(
    '"file:///here/app.js" "https://a.test/app.json?v=$1" "file:///here/a+b.png" "../r/app.js.map" "file:///here/app.js?v=2" "app.js"',
  );
});
