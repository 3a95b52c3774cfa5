import { createContextDetectionService } from '@/settings/contexts/contextDetection';
import { createMerchantRepositoryService } from '@/settings/merchants/merchantRepository';
import { createPermissionRepositoryService } from '@/settings/permissions/permissionRepository';
import { createUserSettingsRepositoryService } from '@/settings/user/userSettingsRepository';
import type { Area } from './area';

export const settings = {
  services: {
    userSettingsRepository: ({ eventEmitter }) => createUserSettingsRepositoryService(eventEmitter),
    permissionRepository: ({ eventEmitter }) => createPermissionRepositoryService(eventEmitter),
    merchantRepository: ({ eventEmitter }) => createMerchantRepositoryService(eventEmitter),
    contextDetectionService: () => createContextDetectionService(),
  },
  begin: { drawn: ({ contextDetectionService }) => contextDetectionService.initialize() },
} satisfies Area;
