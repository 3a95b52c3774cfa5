import ExpoModulesCore

/**
 * A server can lead a request on to another one, and an iPhone takes the body there. So the app hears where it is led,
 * and decides itself. Pictures, which the same class fetches, go on as they do: the app's own requests say that they
 * must not be stored.
 */
public class NoRedirects: ExpoAppDelegateSubscriber {
  private typealias GoOn = @convention(block) (NSURLRequest?) -> Void
  private typealias Handler = @convention(c) (
    AnyObject, Selector, URLSession, URLSessionTask, HTTPURLResponse, NSURLRequest, @escaping GoOn
  ) -> Void
  private typealias Replacement = @convention(block) (
    AnyObject, URLSession, URLSessionTask, HTTPURLResponse, NSURLRequest, @escaping GoOn
  ) -> Void

  public func subscriberDidRegister() {
    let name = NSSelectorFromString("URLSession:task:willPerformHTTPRedirection:newRequest:completionHandler:")
    guard let method = NSClassFromString("RCTHTTPRequestHandler").flatMap({ class_getInstanceMethod($0, name) }) else {
      return
    }
    let usual = unsafeBitCast(method_getImplementation(method), to: Handler.self)
    let replacement: Replacement = { handler, session, task, response, next, goOn in
      if task.originalRequest?.value(forHTTPHeaderField: "Cache-Control") == "no-store" {
        goOn(nil)
      } else {
        usual(handler, name, session, task, response, next, goOn)
      }
    }
    method_setImplementation(method, imp_implementationWithBlock(replacement))
  }
}
