/** The backend alone, for an app that runs elsewhere, such as on a phone: `npm run backend`. */
import { join } from 'node:path';
import { ROOT } from '../run';
import { startBackend } from './server';
import { mobileOf } from './world/people';

const PORT = 4600;

async function main(): Promise<void> {
  const { url } = await startBackend({
    port: PORT,
    file: join(ROOT, '.data/backend.json'),
    onCode: (mobile, code) => console.log(`One-time code for ${mobile}: ${code}`),
  });
  console.log(`The backend answers at ${url}; sign in with ${mobileOf('mira')}`);
  process.once('SIGINT', () => process.exit());
}

main().catch((cause: NodeJS.ErrnoException) => {
  console.error(cause.code === 'EADDRINUSE' ? `Port ${PORT} is in use, perhaps by "npm start"` : cause.message);
  process.exitCode = 1;
});
