import { BASE_SETTINGS, getAppConfig, getDeepLinkConfig } from './baseSettings';

it('hands out the app settings without their secret and keeps it', () => {
  const { app } = BASE_SETTINGS.App;
  const secret = app.secret;
  app.secret = 'shared';
  expect(getAppConfig().app).toEqual({ ...app, secret: '' });
  expect(BASE_SETTINGS.App.app.secret).toBe('shared');
  app.secret = secret;
});

it('takes hosts and keys from the environment of the build', () => {
  const before = process.env;
  process.env = {
    ...before,
    EXPO_PUBLIC_ENV: 'staging',
    EXPO_PUBLIC_DOMAIN: 'shop.example',
    EXPO_PUBLIC_API_HOST: 'https://api.shop.example',
    EXPO_PUBLIC_API_FALLBACK_HOSTS: ' https://b.shop.example, ,https://c.shop.example',
    EXPO_PUBLIC_STRIPE_KEY: 'pk',
  };
  jest.isolateModules(() => {
    const built = require('./baseSettings') as typeof import('./baseSettings');
    const { buildSettings } = require('./buildSettings') as typeof import('./buildSettings');
    expect(buildSettings.isProduction).toBe(false);
    expect(built.getAPI('host')).toMatchObject({
      orvik: 'https://api.shop.example',
      orvikFallbacks: ['https://b.shop.example', 'https://c.shop.example'],
      crm: 'https://api.shop.example',
    });
    expect(built.BASE_SETTINGS.Credentials.payments.stripe.publishableKey).toBe('pk');
    expect(built.getDeepLinkConfig().httpsDomains).toContain('https://code.shop.example');
    expect(built.BASE_SETTINGS.App.legal.termsOfService.en).toBe('https://shop.example/legal/terms/en');
  });
  process.env = before;
  expect(getDeepLinkConfig().httpsDomains).toHaveLength(6);
});
