/** A process for the storage test: "write" commits its notes and dies while it changes them all. */
import { openDatabase } from '@/platform/database';

interface Note {
  id: string;
  text: string;
}

async function run(): Promise<void> {
  const database = await openDatabase({
    path: 'killed.db',
    schemaVersion: 1,
    schema: [{ name: 'Note', primaryKey: 'id', properties: { id: 'string', text: 'string' } }],
  });
  const notes = database.objects<Note>('Note');
  if (process.argv[2] === 'read') {
    const starts = new Set(notes.map(({ text }) => text.slice(0, 3)));
    process.stdout.write(`${notes.length} ${[...starts]}`);
    return;
  }
  // More than SQLite holds in memory, so that the second write reaches the file before its end.
  database.write(() => {
    for (let index = 0; index < 6000; index++) database.create('Note', { id: `${index}`, text: 'old '.repeat(1000) });
  });
  database.write(() => {
    for (const note of notes) note.text = 'new '.repeat(1000);
    process.stdout.write(String(notes.filtered('text BEGINSWITH "new"').length));
    process.kill(process.pid, 'SIGKILL');
  });
}

void run();
