/** Files with most journeys first, so that no core works on alone at the end. A clean checkout knows no times. */
const { readFileSync } = require('node:fs');
const { default: Sequencer } = require('@jest/test-sequencer');

const journeysIn = ({ path }) => readFileSync(path, 'utf8').match(/\bjourney\(/g)?.length ?? 0;

module.exports = class LongestFirst extends Sequencer {
  sort(tests) {
    return [...tests].sort((one, other) => journeysIn(other) - journeysIn(one));
  }
};
