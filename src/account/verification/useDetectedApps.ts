import { useEffect, useState } from 'react';
import { checkAppInstalled } from '@/settings/capabilities/appDetection';

/** Messaging apps on this phone that a code can arrive in. */
export function useDetectedApps(): readonly string[] {
  const [apps, setApps] = useState<readonly string[]>([]);
  useEffect(() => {
    let isLeft = false;
    void checkAppInstalled('whatsapp://', 'com.whatsapp').then((isInstalled) => {
      if (isInstalled && !isLeft) setApps(['whatsapp']);
    });
    return () => {
      isLeft = true;
    };
  }, []);
  return apps;
}
