import { useCallback } from 'react';
import { useRealm } from '@/data/hooks/live';
import { SecureStorageService } from '@/data/secure/secureStorage';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { attempt, confirm, shareTextFile } from '../parts/acts';
import { DebugList, DebugSection, Note } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { useLoaded } from '../parts/useLoaded';
import { type DomainSecrets, readSecrets } from './secrets';

export function KeychainTab() {
  const database = useRealm();
  const [domains = [], reload] = useLoaded(useCallback(() => readSecrets(database), [database]));
  return (
    <DebugList
      items={domains}
      keyOf={({ domain }) => domain}
      renderItem={(item) => <DomainCard {...item} onChange={reload} />}
      empty="Looking for secrets…"
    />
  );
}

function DomainCard({ domain, secrets, onChange }: DomainSecrets & { readonly onChange: () => Promise<void> }) {
  const name = domain.toUpperCase();
  const count = `${secrets.length} ${secrets.length === 1 ? 'key' : 'keys'}`;

  const remove = (keys: readonly string[]) =>
    attempt(
      async () => {
        const { success, error } = await SecureStorageService.clearDomain(domain, [...keys]);
        await onChange();
        if (!success) throw new Error(error);
      },
      'Error',
      (cause) => (cause instanceof Error && cause.message) || 'Failed',
    );
  const removeAll = async () => {
    const question = `Delete all ${secrets.length} ${name} credential${secrets.length === 1 ? '' : 's'}?`;
    const isSure = await confirm(`Delete All ${name} Credentials`, question, 'Delete All');
    if (isSure) await remove(secrets.map(({ key }) => key));
  };

  return (
    <DebugSection
      defaultExpanded
      title={name}
      badge={count}
      right={
        secrets.length > 0 ? (
          <OrvikButton size="xs" variant="outline" color="error" title="Delete all" onPress={removeAll} />
        ) : null
      }
    >
      {secrets.length === 0 ? <Note text="No stored keys found" /> : null}
      {secrets.map(({ key, data }) => (
        <JSONViewer
          key={key}
          title={key}
          data={data}
          onDelete={() => remove([key])}
          onShare={(text) =>
            shareTextFile(
              `credential-${domain}-${key.replace(/[^a-z0-9]/gi, '_')}.txt`,
              `Domain: ${domain}\nKey: ${key}\nData: ${text}`,
            )
          }
        />
      ))}
    </DebugSection>
  );
}
