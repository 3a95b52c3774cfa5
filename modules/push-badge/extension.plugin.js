/**
 * Adds the extension that counts pushes to the project for iPhones, and the group by which it shares a number with the
 * app. Its files stay where they are.
 */
const { withEntitlementsPlist, withXcodeProject } = require('expo/config-plugins');

const NAME = 'OrvikPush';
const FOLDER = '../modules/push-badge/extension';
const GROUPS = 'com.apple.security.application-groups';

const withGroup = (config) =>
  withEntitlementsPlist(config, (result) => {
    result.modResults[GROUPS] = [...new Set([...(result.modResults[GROUPS] ?? []), 'group.me.orvik'])];
    return result;
  });

const withExtension = (config) =>
  withXcodeProject(config, (result) => {
    const project = result.modResults;
    if (project.pbxTargetByName(NAME)) return result;
    const { objects } = project.hash.project;
    // Without these sections the library leaves out that the app needs the extension.
    objects.PBXTargetDependency ??= {};
    objects.PBXContainerItemProxy ??= {};

    const target = project.addTarget(NAME, 'app_extension', NAME, `${config.ios.bundleIdentifier}.push`);
    project.addBuildPhase([], 'PBXSourcesBuildPhase', 'Sources', target.uuid);
    const group = project.getFirstProject().firstProject.mainGroup;
    project.addSourceFile(`${FOLDER}/NotificationService.swift`, { target: target.uuid }, group);
    const { buildConfigurationList } = target.pbxNativeTarget;
    for (const { value } of project.pbxXCConfigurationList()[buildConfigurationList].buildConfigurations) {
      Object.assign(project.pbxXCBuildConfigurationSection()[value].buildSettings, {
        CODE_SIGN_ENTITLEMENTS: `"${FOLDER}/${NAME}.entitlements"`,
        CURRENT_PROJECT_VERSION: config.ios.buildNumber,
        INFOPLIST_FILE: `"${FOLDER}/Info.plist"`,
        IPHONEOS_DEPLOYMENT_TARGET: '16.4',
        MARKETING_VERSION: config.ios.version,
        SWIFT_VERSION: '5.0',
        TARGETED_DEVICE_FAMILY: '"1"',
        ...(config.ios.appleTeamId && { DEVELOPMENT_TEAM: config.ios.appleTeamId }),
      });
    }
    return result;
  });

module.exports = (config) => withExtension(withGroup(config));
