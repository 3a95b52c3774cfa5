/** All that actions can do: each verb with what it takes, to be checked and run. */
import { useState } from 'react';
import { View } from 'react-native';
import type { CommandEntry } from '@/actions/service/commandRegistry';
import { messageOf } from '@/core/errors/caught';
import { getPartyServices } from '@/core/services';
import { isObject, type PlainObject, parseJson } from '@/core/util/objects';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { SearchBar } from '@/shared/ui/search/SearchBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { attempt, tell } from '../parts/acts';
import { ActionRow, DebugList, DebugPage, DebugSection, EntryRow, InnerHead, MONOSPACE, Note } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { toJsonText } from '../parts/json';
import { useInnerBack } from '../parts/useInnerBack';
import { useLoaded } from '../parts/useLoaded';
import { checkBeforeRun, draftOf, nameOf } from './drafts';

const readCommands = async () => {
  const commands = await getPartyServices().actionService.getAllCommands();
  return [...commands].sort((one, other) => nameOf(one).localeCompare(nameOf(other)));
};

export function CommandsTab() {
  const [commands = []] = useLoaded(readCommands);
  const [typed, setTyped] = useState('');
  const [chosen, setChosen] = useState<CommandEntry | null>(null);
  if (chosen) return <CommandForm entry={chosen} onClose={() => setChosen(null)} />;
  const words = typed.toLowerCase().split(' ');
  const found = commands.filter((entry) => {
    const text = `${nameOf(entry)} ${entry.description}`.toLowerCase();
    return words.every((word) => text.includes(word));
  });
  return (
    <DebugList
      items={found}
      keyOf={nameOf}
      renderItem={(entry) => (
        <EntryRow onPress={() => setChosen(entry)}>
          <OrvikText weight="600">{nameOf(entry)}</OrvikText>
          <Note text={entry.description} />
        </EntryRow>
      )}
      empty={commands.length > 0 ? 'No command matches' : undefined}
      header={<SearchBar value={typed} onChangeText={setTyped} placeholder={`Search ${commands.length} commands...`} />}
    />
  );
}

interface Outcome {
  readonly title: string;
  readonly data: object;
  readonly errors?: Awaited<ReturnType<typeof checkBeforeRun>>['errors'];
}

function CommandForm({ entry, onClose }: { readonly entry: CommandEntry; readonly onClose: () => void }) {
  const { colors, spacing, borderRadius } = useTheme();
  const [text, setText] = useState(() => toJsonText(draftOf(entry)));
  const [outcome, setOutcome] = useState<Outcome>();
  useInnerBack(true, onClose);

  const withCommand = (use: (command: PlainObject) => Promise<Outcome>) => () =>
    attempt(
      async () => {
        const command = parseJson(text);
        if (isObject(command)) setOutcome(await use(command));
        else tell('No JSON', 'The command has to be an object.');
      },
      'Error',
      messageOf,
    );
  const check = withCommand(async (command) => {
    const data = await checkBeforeRun(command);
    return { title: data.isValid ? 'It would do' : 'It would not do', data, errors: data.errors };
  });
  const run = withCommand(async (command) => {
    const data = await getPartyServices().actionService.execute(command);
    return { title: data.success ? 'Done' : `Failed: ${data.error?.message ?? 'no reason'}`, data };
  });

  return (
    <DebugPage>
      <InnerHead title={nameOf(entry)} backLabel="All commands" onClose={onClose} />
      <Note text={entry.description} />
      <DebugSection defaultExpanded title="Command">
        <View
          style={{ padding: spacing.md, borderRadius: borderRadius.sm, backgroundColor: colors.background.grouped }}
        >
          <AdaptiveTextInput
            multiline
            value={text}
            onChangeText={setText}
            accessibilityLabel="Command as JSON"
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            style={{ fontFamily: MONOSPACE }}
          />
        </View>
        <ActionRow
          actions={[
            { label: 'Check', run: check },
            { label: 'Run', run },
          ]}
        />
      </DebugSection>
      {outcome ? (
        <JSONViewer title={outcome.title} data={outcome.data} findings={outcome.errors} defaultExpanded />
      ) : null}
      {entry.fields.length > 0 ? (
        <DebugSection defaultExpanded title="Data">
          {entry.fields.map(({ name, type, label, required, options }) => (
            <View key={name}>
              <OrvikText selectable size="caption2" fontFamily={MONOSPACE}>
                {`${name}${required ? ' *' : ''}`}
              </OrvikText>
              <Note text={`${label} (${options?.join(', ') ?? type})`} />
            </View>
          ))}
        </DebugSection>
      ) : null}
    </DebugPage>
  );
}
