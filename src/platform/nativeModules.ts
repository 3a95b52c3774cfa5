/**
 * The app's own native modules. Each may be missing: in a build made before it, on a system
 * that it is not written for. Whoever uses one goes on without it.
 */
import { requireOptionalNativeModule } from 'expo';
import type { SearchIndex } from './searchIndex/types';
import type { ApplePayAnswer } from './walletSheets/types';

interface AppCheck {
  isPackageInstalled(packageName: string): boolean;
}

interface SeedDecompressor {
  gunzipBundledAssetToPath(assetName: string, destinationPath: string): Promise<void>;
}

interface GooglePay {
  /** Google's JSON, there and back; null when the person closed the sheet. */
  ask(request: string, isTest: boolean): Promise<string | null>;
  isReady(request: string, isTest: boolean): Promise<boolean>;
}

interface ApplePay {
  isApplePayAvailable(): Promise<boolean>;
  /** Null when the person closed the sheet. */
  present(request: object): Promise<ApplePayAnswer | null>;
  completeApplePay(sheetId: string, success: boolean): Promise<void>;
}

interface WebData {
  setCookie(url: string, cookie: string): Promise<void>;
  clear(): Promise<void>;
  userAgent(): Promise<string>;
}

interface PhoneSearch extends SearchIndex {
  /** The link of the result that started the app. */
  getInitialURL(): Promise<string | null>;
  consumePendingURL(): Promise<void>;
}

interface PushBadge {
  /** From which number the next push goes on. */
  resetBadgeCounter(count: number): Promise<void>;
}

export const pushBadge = requireOptionalNativeModule<PushBadge>('BadgeModule');

export const phoneSearch = requireOptionalNativeModule<PhoneSearch>('SpotlightModule');

export const appCheck = requireOptionalNativeModule<AppCheck>('AppCheck');

export const googlePay = requireOptionalNativeModule<GooglePay>('GooglePayBridge');

export const applePay = requireOptionalNativeModule<ApplePay>('ApplePayBridge');

export const webViewData = requireOptionalNativeModule<WebData>('WebData');

const seedDecompressor = requireOptionalNativeModule<SeedDecompressor>('SeedDecompressor');

export const canInflateAssets = seedDecompressor !== null;

/** Inflates a gzip asset of the app package over a file, whole or not at all. */
export async function gunzipBundledAsset(assetName: string, destinationPath: string): Promise<void> {
  if (!seedDecompressor) throw new Error('This build cannot inflate its assets');
  await seedDecompressor.gunzipBundledAssetToPath(assetName, destinationPath);
}
