/** What Apple wants to know of the app: why it asks for what is the person's, and what it tells its server of them. */
const purposes = require('./purposes.json');

const collected = (name, purpose = 'AppFunctionality') => ({
  NSPrivacyCollectedDataType: `NSPrivacyCollectedDataType${name}`,
  NSPrivacyCollectedDataTypeLinked: true,
  NSPrivacyCollectedDataTypeTracking: false,
  NSPrivacyCollectedDataTypePurposes: [`NSPrivacyCollectedDataTypePurpose${purpose}`],
});

const COLLECTED = [
  'Name',
  'EmailAddress',
  'PhoneNumber',
  'PhysicalAddress',
  'PreciseLocation',
  'PhotosorVideos',
  'PurchaseHistory',
  'UserID',
  'DeviceID',
  'CrashData',
];

/** Reasons that Apple has numbers for: the app's own settings and files, what room there is, how long a phone is awake. */
const REASONS = {
  UserDefaults: ['CA92.1', '1C8F.1'],
  FileTimestamp: ['C617.1', '0A2A.1', '3B52.1'],
  DiskSpace: ['E174.1', '85F4.1'],
  SystemBootTime: ['35F9.1'],
};

exports.infoPlist = { ...purposes.en, CFBundleAllowMixedLocalizations: true };

exports.locales = Object.fromEntries(Object.entries(purposes).map(([language, ios]) => [language, { ios }]));

exports.privacyManifests = {
  NSPrivacyTracking: false,
  NSPrivacyCollectedDataTypes: [
    ...COLLECTED.map((name) => collected(name)),
    collected('ProductInteraction', 'Analytics'),
  ],
  NSPrivacyAccessedAPITypes: Object.entries(REASONS).map(([name, reasons]) => ({
    NSPrivacyAccessedAPIType: `NSPrivacyAccessedAPICategory${name}`,
    NSPrivacyAccessedAPITypeReasons: reasons,
  })),
};
