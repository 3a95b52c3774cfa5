import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { usePermissionPrompt } from '@/shared/ui/permissions/usePermissionPrompt';
import type { Contact } from '../contacts/contacts';

const log = logger('sharing.contacts');

/** `contacts` are missing while they load, when they can't be read and where nobody wants them. */
export function useContacts(isWanted = true) {
  const { currentLanguage } = useTranslation();
  const { status, isGranted, isBlocked, request, openSettings } = usePermissionPrompt(PermissionFeature.CONTACTS);
  const [contacts, setContacts] = useState<readonly Contact[]>();
  const [hasFailed, setFailed] = useState(false);
  const latest = useRef(0);

  const load = useCallback(
    async (isFresh: boolean) => {
      const turn = ++latest.current;
      try {
        const read = await getPartyServices().contactService.getContacts({ isFresh, language: currentLanguage });
        if (turn !== latest.current) return;
        setContacts(read);
        setFailed(false);
      } catch (cause) {
        log.warn('Contacts could not be read', {}, cause);
        if (turn === latest.current) setFailed(true);
      }
    },
    [currentLanguage],
  );

  // The system's settings may let the app see more of them, or fewer.
  const readWith = useRef<string>(undefined);
  useEffect(() => {
    const isFresh = readWith.current !== undefined && readWith.current !== status;
    readWith.current = status;
    if (isWanted) void load(isFresh);
    return () => {
      latest.current += 1;
    };
  }, [status, load, isWanted]);

  return {
    contacts,
    hasFailed,
    reload: () => load(true),
    showMore: status === PermissionStatus.LIMITED ? openSettings : undefined,
    /** Given where the app may not read them. */
    allow: hasFailed && !isGranted ? (isBlocked ? openSettings : request) : undefined,
  };
}
