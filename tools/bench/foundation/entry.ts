/** What every start of the app loads before it draws anything, with all stores opened. */
import '@/core/countries/countries';
import '@/core/device/deviceFacts';
import '@/core/errors/errorHandler';
import '@/core/errors/report';
import '@/core/errors/userMessage';
import '@/core/i18n/manager';
import '@/core/permissions/vocabulary';
import '@/core/settings/baseSettings';
import '@/core/storage/health';
import '@/core/storage/reduxPersistence';
import '@/core/time/timeZone';
import { storageRegistry } from '@/core/storage/stores';

Object.assign(globalThis, { openedStores: Object.values(storageRegistry).length });
