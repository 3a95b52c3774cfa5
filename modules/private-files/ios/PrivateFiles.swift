import ExpoModulesCore

/** What people entrust to the app stays on the phone: on Android the manifest says so. */
public class PrivateFiles: ExpoAppDelegateSubscriber {
  public func subscriberDidRegister() {
    // The system would write the backend's replies to the disk, and answer requests with them.
    URLCache.shared = URLCache(memoryCapacity: 0, diskCapacity: 0)

    var unsaved = URLResourceValues()
    unsaved.isExcludedFromBackup = true
    var documents = FileManager.default.urls(for: .documentDirectory, in: .userDomainMask)[0]
    try? documents.setResourceValues(unsaved)
  }
}
