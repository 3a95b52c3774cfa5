import CoreSpotlight
import ExpoModulesCore

/** What somebody chooses in the phone's search reaches the app as a link. */
public class ChosenResults: ExpoAppDelegateSubscriber {
  public func application(
    _ application: UIApplication,
    continue userActivity: NSUserActivity,
    restorationHandler: @escaping ([UIUserActivityRestoring]?) -> Void
  ) -> Bool {
    guard userActivity.activityType == CSSearchableItemActionType,
      let link = userActivity.userInfo?[CSSearchableItemActivityIdentifier] as? String
    else {
      return false
    }
    // A script that has still to start asks for it. One that runs hears of it as React Native tells of links.
    PhoneSearchModule.chosen = link
    NotificationCenter.default.post(name: Notification.Name("RCTOpenURLNotification"), object: nil, userInfo: ["url": link])
    return true
  }
}
