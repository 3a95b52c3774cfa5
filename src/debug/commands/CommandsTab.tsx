/** All that actions can do: each verb with what it takes, to be checked and run. */
import { useState } from 'react';
import { View } from 'react-native';
import type { CommandEntry } from '@/actions/service/commandRegistry';
import { messageOf } from '@/core/errors/caught';
import { getPartyServices } from '@/core/services';
import { isObject, type PlainObject, parseJson } from '@/core/util/objects';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { attempt, tell } from '../parts/acts';
import { ActionRow, DebugPage, DebugSection, InnerHead, MONOSPACE, Note } from '../parts/frame';
import { JSONViewer } from '../parts/JSONViewer';
import { JsonInput } from '../parts/JsonInput';
import { toJsonText } from '../parts/json';
import { SearchedList } from '../parts/SearchedList';
import { useInnerBack } from '../parts/useInnerBack';
import { useLoaded } from '../parts/useLoaded';
import { checkBeforeRun, draftOf, nameOf } from './drafts';

const readCommands = async () => {
  const commands = await getPartyServices().actionService.getAllCommands();
  return [...commands].sort((one, other) => nameOf(one).localeCompare(nameOf(other)));
};

export function CommandsTab() {
  const [commands = []] = useLoaded(readCommands);
  const [chosen, setChosen] = useState<CommandEntry | null>(null);
  if (chosen) return <CommandForm entry={chosen} onClose={() => setChosen(null)} />;
  return (
    <SearchedList
      what="commands"
      items={commands}
      nameOf={nameOf}
      noteOf={({ description }) => description}
      onChoose={setChosen}
    />
  );
}

interface Outcome {
  readonly title: string;
  readonly data: object;
  readonly errors?: Awaited<ReturnType<typeof checkBeforeRun>>['errors'];
}

function CommandForm({ entry, onClose }: { readonly entry: CommandEntry; readonly onClose: () => void }) {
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
        <JsonInput label="Command as JSON" value={text} onChange={setText} />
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
