import { createServer } from 'node:net';

const HIGHEST_PORT = 65535;

function isFree(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const probe = createServer();
    probe.once('error', () => resolve(false));
    probe.listen(port, '127.0.0.1', () => probe.close(() => resolve(true)));
  });
}

/** The wanted port, or the next one above it that nobody listens on. */
export async function freePort(wanted: number): Promise<number> {
  for (let port = wanted; port <= HIGHEST_PORT; port += 1) if (await isFree(port)) return port;
  throw new Error(`No free port from ${wanted} on`);
}
