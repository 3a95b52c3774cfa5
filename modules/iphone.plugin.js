/** What the generated project for iPhones needs beyond its template. */
const { mkdirSync } = require('node:fs');
const { join } = require('node:path');
const { withXcodeProject } = require('expo/config-plugins');

/** With whatever tools/seed has put there. Gradle finds it by itself. */
const SEED = 'assets/seed';
/** Notifications take no compressed sounds there. */
const SOUND = 'assets/sounds/iphone/wifion.wav';

function addResource(project, path, options) {
  const group = project.getFirstProject().firstProject.mainGroup;
  if (!project.hasFile(`../${path}`)) project.addResourceFile(`../${path}`, options, group);
}

module.exports = (config) =>
  withXcodeProject(config, (result) => {
    // Xcode fails without it.
    mkdirSync(join(result.modRequest.projectRoot, SEED), { recursive: true });
    addResource(result.modResults, SEED, { lastKnownFileType: 'folder' });
    addResource(result.modResults, SOUND);
    return result;
  });
