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

// What it publishes for browsers was compiled for development, and takes a stack trace at each function that it makes:
// a hundred for one drawing of a pager. Phones compile its source anyway.
const FROM_SOURCE = /^react-native-reanimated-carousel$/;

const resolveNext = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) => {
  if (EMPTY_ALWAYS.test(name) || (platform === 'web' && EMPTY_ON_WEB.test(name))) return { type: 'empty' };
  const { unstable_conditionNames: conditions } = context;
  const from = FROM_SOURCE.test(name)
    ? { ...context, unstable_conditionNames: ['react-native', ...conditions] }
    : context;
  const resolution = (resolveNext ?? context.resolveRequest)(from, name, platform);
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

// Browsers compile a function when it is first called and keep compiled only what they had at the file's end.
// Told that all will be called, Chromium compiles while the file still arrives, and each later start finds it done.
const COMPILE_ALL = '//# allFunctionsCalledOnLoad\n';
const AT_EACH_START = /\/(index|later)-\w+\.js/;
const compileAll = (artifact) => {
  if (!AT_EACH_START.test(artifact.filename)) return artifact;
  if (artifact.type === 'js') return { ...artifact, source: COMPILE_ALL + artifact.source };
  if (artifact.type !== 'map') return artifact;
  const map = JSON.parse(artifact.source);
  return { ...artifact, source: JSON.stringify({ ...map, mappings: `;${map.mappings}` }) };
};
const serialize = config.serializer.customSerializer;
const serializeCompiled = async (...given) => {
  const [, , { transformOptions }] = given;
  const bundle = await serialize(...given);
  if (transformOptions.dev || transformOptions.platform !== 'web' || !bundle.artifacts) return bundle;
  return { ...bundle, artifacts: bundle.artifacts.map(compileAll) };
};
config.serializer.customSerializer = Object.assign(serializeCompiled, serialize);

module.exports = config;
