import type { PermissionFeature } from '@/core/permissions/vocabulary';

interface FeatureIcon {
  readonly name: string;
  readonly type: 'tesvo' | 'material';
}

/** The glyph that stands for each permission of the phone. */
export const FEATURE_ICONS: Readonly<Record<PermissionFeature, FeatureIcon>> = {
  location: { name: 'location-2', type: 'tesvo' },
  camera: { name: 'camera', type: 'tesvo' },
  contacts: { name: 'info', type: 'tesvo' },
  photos: { name: 'badge-1', type: 'tesvo' },
  calendar: { name: 'event', type: 'material' },
  biometrics: { name: 'fingerprint', type: 'tesvo' },
  notifications: { name: 'notifications', type: 'tesvo' },
  backgroundfetch: { name: 'sync', type: 'material' },
  cellulardata: { name: 'signal_cellular_4_bar', type: 'material' },
  bluetooth: { name: 'bluetooth', type: 'material' },
  nfc: { name: 'nfc', type: 'material' },
};
