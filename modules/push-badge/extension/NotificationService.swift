import UserNotifications

/** Meets each push that the server marks as "mutable-content" before it is shown, also while the app doesn't run. */
class NotificationService: UNNotificationServiceExtension {
  override func didReceive(
    _ request: UNNotificationRequest,
    withContentHandler contentHandler: @escaping (UNNotificationContent) -> Void
  ) {
    guard let content = request.content.mutableCopy() as? UNMutableNotificationContent,
      let counter = UserDefaults(suiteName: "group.me.orvik")
    else {
      contentHandler(request.content)
      return
    }
    let count = counter.integer(forKey: "badge") + 1
    counter.set(count, forKey: "badge")
    content.badge = NSNumber(value: count)
    contentHandler(content)
  }
}
