const [logic] = require('../jest.config').projects;

module.exports = {
  ...logic,
  displayName: 'journeys',
  rootDir: '..',
  testMatch: ['<rootDir>/e2e/**/*.spec.ts'],
  transform: { ...logic.transform, '\\.[cm]?[jt]sx?$': '<rootDir>/e2e/support/transform.js' },
  testSequencer: '<rootDir>/e2e/support/longestFirst.js',
  setupFilesAfterEnv: ['<rootDir>/e2e/support/secondTry.ts'],
  testTimeout: 180_000,
};
