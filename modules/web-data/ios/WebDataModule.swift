import ExpoModulesCore
import WebKit

/** What all web views of the app share: their cookies, what pages have stored, and how they call themselves. */
public class WebDataModule: Module {
  /** Asked for its name, which only a view tells. */
  private var view: WKWebView?

  public func definition() -> ModuleDefinition {
    Name("WebData")

    AsyncFunction("setCookie") { (url: URL, cookie: String, promise: Promise) in
      guard let made = HTTPCookie.cookies(withResponseHeaderFields: ["Set-Cookie": cookie], for: url).first else {
        promise.resolve()
        return
      }
      // Web views take over what is here, too, and would bring an older one back.
      HTTPCookieStorage.shared.setCookie(made)
      WKWebsiteDataStore.default().httpCookieStore.setCookie(made) { promise.resolve() }
    }.runOnQueue(.main)

    AsyncFunction("clear") { (promise: Promise) in
      HTTPCookieStorage.shared.removeCookies(since: .distantPast)
      let all = WKWebsiteDataStore.allWebsiteDataTypes()
      WKWebsiteDataStore.default().removeData(ofTypes: all, modifiedSince: .distantPast) { promise.resolve() }
    }.runOnQueue(.main)

    AsyncFunction("userAgent") { (promise: Promise) in
      let asked = WKWebView()
      self.view = asked
      asked.evaluateJavaScript("navigator.userAgent") { name, _ in
        self.view = nil
        promise.resolve(name as? String ?? "")
      }
    }.runOnQueue(.main)
  }
}
