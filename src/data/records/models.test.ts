/** What single models add to the shared way of writing a row. */
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { ActionModel } from './action';
import { normalizeCardMasterBarcodeTypes } from './cards/cardMaster';
import { sanitizeBadgeForCreate } from './cards/widgetData';
import { PermissionModel } from './device/permission';
import { PersonContextModel, PersonInsightModel } from './person/personInsights';
import { UserSettingsModel } from './person/userSettings';
import { MerchantModel } from './places/merchant';

it('stores an action of nobody and a merchant without lists', async () => {
  const database = await openTestDatabase();
  const [action, merchant, settings] = database.write(() => [
    ActionModel.create(database, {
      object: 'card',
      action: 'open',
      personId: 'null',
      startTime: '2025-01-01T00:00:00Z',
    }),
    MerchantModel.create(database, { categories: null, locale: { languages: null, country: 'SG' } }),
    UserSettingsModel.create(database, { reminders: { card: [{ id: '1' }] } }),
  ]);
  expect(action).toMatchObject({ personId: null, startTime: new Date('2025-01-01T00:00:00Z') });
  expect(merchant.toJSON()).toMatchObject({ categories: [], locale: { languages: [], country: 'SG' } });
  expect(settings.reminders).toMatchObject({ _card: '[{"id":"1"}]', _offer: null });
});

it.each([
  { status: PermissionStatus.BLOCKED, granted: false, revoked: true },
  { status: PermissionStatus.LIMITED, granted: true, revoked: false },
  { status: PermissionStatus.DENIED, granted: false, revoked: false },
])('notes when a permission became $status', async ({ status, granted, revoked }) => {
  const database = await openTestDatabase();
  const permission = database.write(() =>
    PermissionModel.createPermission(database, PermissionFeature.CAMERA, status, ['once']),
  );
  expect(permission).toMatchObject({ status, options: ['once'], lastChecked: permission.createdAt.toISOString() });
  expect([permission.grantedAt, permission.revokedAt].map(Boolean)).toEqual([granted, revoked]);
});

it('keeps affinities and insights complete', async () => {
  const database = await openTestDatabase();
  const [context, insight] = database.write(() => [
    PersonContextModel.create(database, { personId: 'p1', contextType: 'brand', contextData: { a: 1 } }),
    PersonInsightModel.create(database, { personId: 'p1', insightType: 'predictive', insightData: { score: 3 } }),
  ]);
  expect(context).toMatchObject({ contextData: { a: 1 }, priority: 1, lastUpdated: expect.any(Date) });
  expect(insight).toMatchObject({ insightData: '{"score":3}', confidence: 1, generatedAt: expect.any(Date) });
});

it.each([
  [
    PersonContextModel,
    { contextType: 'mood', priority: 11 },
    [
      'personId is required',
      'contextData is required',
      'contextType must be one of: category, merchant, brand, general',
      'priority must be between 1 and 10',
    ],
  ],
  [
    PersonInsightModel,
    { personId: 'p1', insightType: '', insightData: {}, confidence: 1.5 },
    [
      'insightType is required',
      'insightType must be one of: behavioral, recommendation, personalization, predictive',
      'confidence must be between 0 and 1',
    ],
  ],
])('refuses an incomplete record of the person (%#)', (model, data, messages) => {
  expect(model.validate(data).errors.map(({ message }) => message)).toEqual(messages);
});

it.each([
  { badge: { unread: null, valid: 3 }, stored: { valid: 3 } },
  { badge: { unread: 0, valid: null }, stored: { unread: 0 } },
  { badge: { unread: null }, stored: null },
  { badge: [], stored: null },
  { badge: '3', stored: null },
])('stores the badge $badge as $stored', ({ badge, stored }) => {
  expect(sanitizeBadgeForCreate(badge)).toEqual(stored);
});

it('keeps the barcode types that it knows', () => {
  expect(normalizeCardMasterBarcodeTypes(['qr_code', 7, 'punchcard', 'NONE', 'toString', 'Ean_13'])).toEqual([
    'QRCODE',
    'EAN13',
  ]);
  expect(normalizeCardMasterBarcodeTypes('QR')).toBeUndefined();
});
