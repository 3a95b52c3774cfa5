/**
 * Rewrites the imports and exports of a library that is one plain ES module. Babel takes half a
 * minute for the large one that draws codes, and has nothing else to change in it.
 */
const asPairs = (names) => names.replace(/(\S+) as (\S+)/g, '$1: $2');

module.exports = {
  process(source) {
    const exported = [];
    const code = source
      .replace(/^import \{([^}]+)\} from (\S+);/gm, (_, names, file) => `const {${asPairs(names)}} = require(${file});`)
      .replace(/^export (function (\w+))/gm, (_, declaration, name) => {
        exported.push(`${name}: ${name}`);
        return declaration;
      })
      .replace(/^export \{([^}]+)\};/gm, (_, names) => {
        for (const name of names.split(',').map((text) => text.trim())) {
          const [own, other = own] = name.split(' as ');
          if (own) exported.push(`${other}: ${own}`);
        }
        return '';
      })
      .replace(/^export default/m, 'exports.default =');
    return { code: `${code}\nObject.assign(exports, { __esModule: true, ${exported.join(', ')} });` };
  },
};
