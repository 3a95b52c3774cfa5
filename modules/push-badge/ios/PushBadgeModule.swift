import ExpoModulesCore

/** The number on the app's icon, as the extension that meets each push counts it on. */
public class PushBadgeModule: Module {
  public func definition() -> ModuleDefinition {
    Name("BadgeModule")

    AsyncFunction("resetBadgeCounter") { (count: Int) in
      UserDefaults(suiteName: "group.me.orvik")?.set(count, forKey: "badge")
    }
  }
}
