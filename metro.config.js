const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The browser's database engine ships as a WebAssembly file.
config.resolver.assetExts.push('wasm');

// Parts of packages that the browser build never runs; without a stub their bundling fails.
const EMPTY_ON_WEB = /^(@stripe\/stripe-react-native|react-native-nitro-modules)$/;
const EMPTY_ALWAYS = /sqlite3-(worker1|opfs-async-proxy)/;

// A release has one copy of each package, but for this small one, whose versions serve different callers.
const COPIED = /^react-is$/;
const folders = new Map();
function refuseSecondCopy({ filePath = '' }, platform) {
  const [folder, name] = /^.*node_modules.((?:@[^/\\]+.)?[^/\\]+)/.exec(filePath) ?? [];
  const first = folders.get(platform + name) ?? folder;
  folders.set(platform + name, first);
  if (first === folder || COPIED.test(name)) return;
  throw new Error(`Two copies of ${name}, which "npm dedupe" may make one: ${first} and ${folder}`);
}

const resolveNext = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) => {
  if (EMPTY_ALWAYS.test(name) || (platform === 'web' && EMPTY_ON_WEB.test(name))) return { type: 'empty' };
  const resolution = (resolveNext ?? context.resolveRequest)(context, name, platform);
  if (!context.dev) refuseSecondCopy(resolution, platform);
  return resolution;
};

// A module runs when something of it is first used, so that a start runs only what it shows.
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (...given) => {
  const usual = await getTransformOptions?.(...given);
  return { ...usual, transform: { ...usual?.transform, inlineRequires: true } };
};

// Release bundles have these settings written into their code, so each combination needs a cache of its own.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify([config.cacheVersion, ...settings.sort()]);

module.exports = config;
