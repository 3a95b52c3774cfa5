const [logic] = require('../jest.config').projects;

module.exports = {
  ...logic,
  displayName: 'journeys',
  rootDir: '..',
  testMatch: ['<rootDir>/e2e/**/*.spec.ts'],
  setupFilesAfterEnv: ['<rootDir>/e2e/support/secondTry.ts'],
  testTimeout: 180_000,
};
