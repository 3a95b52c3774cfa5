/**
 * In a wide window the app stands in the middle as on a phone. Beside it `npm start` says what its terminal says:
 * the number to sign in with and the latest one-time code.
 */
import { cpSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { ROOT } from './run';

/** A copy of `public`, which itself goes into releases. */
const FOLDER = '.data/public';
const NOTE = 'sign-in.json';

interface Note {
  readonly text: string;
  /** The latest one-time code. */
  readonly code?: string;
}

/** Has the bundler serve the copy. */
export const ON_GROUND = { EXPO_PUBLIC_FOLDER: FOLDER };

const SCRIPT = `
    <style>
      #note {
        position: fixed;
        inset: 24px calc(50% + 238px) auto 24px;
        margin: 0;
        font: 15px/1.6 system-ui, sans-serif;
        white-space: pre-line;
        color: #45413a;
      }
      #note strong {
        display: block;
        font-size: 40px;
        line-height: 1.4;
        letter-spacing: 0.08em;
        font-variant-numeric: tabular-nums;
        color: #171717;
      }
      @media (max-width: 800px) {
        #note {
          display: none;
        }
      }
    </style>
    <script>
      addEventListener('DOMContentLoaded', () => {
        if (document.body.className !== 'ground') return;
        const note = document.createElement('p');
        note.id = 'note';
        note.role = 'status';
        document.body.prepend(note);
        let last;
        const read = async () => {
          const news = await (await fetch('/${NOTE}', { cache: 'no-store' })).text();
          if (news === last) return;
          last = news;
          const { text, code } = JSON.parse(news);
          note.textContent = text;
          if (code) note.append(Object.assign(document.createElement('strong'), { textContent: code }));
        };
        const follow = () => read().catch(() => undefined).then(() => setTimeout(follow, 1000));
        follow();
      });
    </script>
  </head>`;

export function layGround(): void {
  const folder = join(ROOT, FOLDER);
  cpSync(join(ROOT, 'public'), folder, { recursive: true });
  const page = readFileSync(join(folder, 'index.html'), 'utf8');
  writeFileSync(
    join(folder, 'index.html'),
    page.replace('</head>', () => SCRIPT.trimStart()),
  );
}

export function writeOnGround(note: Note): void {
  mkdirSync(join(ROOT, FOLDER), { recursive: true });
  writeFileSync(join(ROOT, FOLDER, NOTE), JSON.stringify(note));
}
