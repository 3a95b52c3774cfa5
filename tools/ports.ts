import { createServer } from 'node:net';

const HIGHEST_PORT = 65535;

/** "localhost" may lead to either: somebody else's server on the other one would answer in our place. */
const LOCAL_ADDRESSES = ['127.0.0.1', '::1'];

function isFreeAt(host: string, port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const probe = createServer();
    // A machine without IPv6 has no such address, and nobody on it.
    probe.once('error', ({ code }: NodeJS.ErrnoException) => resolve(code !== 'EADDRINUSE'));
    probe.listen(port, host, () => probe.close(() => resolve(true)));
  });
}

async function isFree(port: number): Promise<boolean> {
  for (const host of LOCAL_ADDRESSES) if (!(await isFreeAt(host, port))) return false;
  return true;
}

/** The wanted port, or the next one above it that nobody listens on. */
export async function freePort(wanted: number): Promise<number> {
  for (let port = wanted; port <= HIGHEST_PORT; port += 1) if (await isFree(port)) return port;
  throw new Error(`No free port from ${wanted} on`);
}
