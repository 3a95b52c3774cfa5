import { openKeyValueStore } from '@/platform/keyValue';
import { cacheUtilities } from './cache';
import { MMKV_INSTANCE_IDS } from './catalogue';
import { encryptionKeyFor } from './encryptionKeys';
import { memoryMonitor, storageHealth } from './health';
import { mmkvStorage } from './reduxPersistence';
import { cacheStorage, eventStorage, getStorage, reduxStorage, storageRegistry } from './stores';

const MIB = 1024 * 1024;

beforeEach(() => {
  jest.useFakeTimers({ now: 1_000_000 });
  storageHealth.resetAll();
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

describe('registry', () => {
  it('holds every catalogued store but the prefix of the media stores', () => {
    expect(Object.keys(storageRegistry)).toHaveLength(Object.keys(MMKV_INSTANCE_IDS).length - 1);
    expect(getStorage('BAG')?.id).toBe('orvik-bag-storage');
    for (const name of ['USER_MEDIA_PREFIX', 'REMINDERS', 'toString']) expect(getStorage(name)).toBeUndefined();
  });

  it("shares a store's values with whoever opened it by its id", () => {
    openKeyValueStore(MMKV_INSTANCE_IDS.OFFER_RESERVATIONS).set('offer', 'reserved');
    expect(getStorage('OFFER_RESERVATIONS')?.getString('offer')).toBe('reserved');
  });

  it('encrypts exactly the three stores that always were', () => {
    const encrypted = Object.values(MMKV_INSTANCE_IDS).filter((id) => encryptionKeyFor(id));
    expect(encrypted).toEqual(['orvik-event-storage', 'orvik-offer-reservations', 'orvik-settings-storage']);
  });
});

describe('cache entries', () => {
  it('live for exactly their time', () => {
    cacheUtilities.setCache('k', 1, 1);
    jest.advanceTimersByTime(1000);
    expect(cacheUtilities.getCache('k')).toBe(1);
    jest.advanceTimersByTime(1);
    expect(cacheUtilities.getCache('k')).toBeNull();
    expect(cacheStorage.contains('k')).toBe(false);
  });

  it('are swept away without touching what others keep beside them', () => {
    cacheUtilities.setCache('old', 'value', 1);
    cacheUtilities.setCache('fresh', 'value', 60);
    cacheStorage.set('broken', 'abc');
    cacheStorage.set('position', '{"lat":1}');
    cacheStorage.set('empty record', 'null');
    cacheStorage.set('cursor', 12);
    jest.advanceTimersByTime(2000);
    cacheUtilities.clearExpiredCache();
    expect(cacheStorage.getAllKeys().sort()).toEqual(['cursor', 'empty record', 'fresh', 'position']);
  });
});

describe('health', () => {
  const takeSpace = (bytes: number) => jest.spyOn(reduxStorage, 'size', 'get').mockReturnValue(bytes);

  it.each([
    { size: 40 * MIB, status: 'healthy', alerts: [] },
    { size: 60 * MIB, status: 'warning', alerts: ['⚠️ WARNING: Total storage size 60MB exceeds 50MB limit'] },
    { size: 120 * MIB, status: 'critical', alerts: ['🚨 CRITICAL: Total storage size 120MB exceeds 100MB limit'] },
  ])('is $status with $size bytes', ({ size, status, alerts }) => {
    takeSpace(size);
    expect(memoryMonitor.getMemoryHealth()).toMatchObject({ status, alerts });
    expect(memoryMonitor.getMemoryRecommendations()).toHaveLength(alerts.length * 2);
  });

  it('tells how the size moves', () => {
    expect(memoryMonitor.getMemoryTrend()).toEqual({ trend: 'insufficient_data', change: 0 });
    for (const size of [100, 100, 110, 110]) {
      takeSpace(size);
      memoryMonitor.getMemoryUsage();
    }
    expect(memoryMonitor.getMemoryTrend()).toEqual({ trend: 'increasing', change: 6.67, dataPoints: 4 });
  });

  it('cleans up expired entries and old metrics', () => {
    eventStorage.set('metrics-old-1', 'x');
    eventStorage.set('metrics-1', 'x');
    cacheStorage.set('broken', 'abc');
    expect(memoryMonitor.forceMemoryCleanup().freedMemory).toBeGreaterThan(0);
    expect(eventStorage.getAllKeys()).toEqual(['metrics-1']);
    expect(cacheStorage.getAllKeys()).toEqual([]);
  });
});

describe('persistence of the state store', () => {
  it('starts empty when the state cannot be read, but reports a failed write', async () => {
    await mmkvStorage.setItem('state', '{}');
    expect(await mmkvStorage.getItem('state')).toBe('{}');
    jest.spyOn(reduxStorage, 'getString').mockImplementation(() => {
      throw new Error('damaged');
    });
    jest.spyOn(reduxStorage, 'set').mockImplementation(() => {
      throw new Error('disk full');
    });
    expect(await mmkvStorage.getItem('state')).toBeNull();
    await expect(mmkvStorage.setItem('state', '{}')).rejects.toThrow('disk full');
  });
});
