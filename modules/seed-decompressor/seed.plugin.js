/** The iPhone app takes its seed from the folder "assets/seed", with whatever tools/seed has put there; Gradle knows it by itself. */
const { mkdirSync } = require('node:fs');
const { join } = require('node:path');
const { withXcodeProject } = require('expo/config-plugins');

const FOLDER = 'assets/seed';

module.exports = (config) =>
  withXcodeProject(config, (result) => {
    const { projectRoot } = result.modRequest;
    const project = result.modResults;
    // Xcode fails without it.
    mkdirSync(join(projectRoot, FOLDER), { recursive: true });
    if (!project.hasFile(`../${FOLDER}`)) {
      const group = project.getFirstProject().firstProject.mainGroup;
      project.addResourceFile(`../${FOLDER}`, { lastKnownFileType: 'folder' }, group);
    }
    return result;
  });
