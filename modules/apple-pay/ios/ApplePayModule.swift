import ExpoModulesCore
import PassKit

struct SheetRequest: Record {
  @Field var merchantIdentifier: String
  @Field var supportedNetworks: [String]
  @Field var currencyCode: String
  @Field var countryCode: String
  @Field var payee: String
  /** In whole units of the currency, such as "12.50". */
  @Field var price: String
}

private let networks: [String: PKPaymentNetwork] = [
  "visa": .visa, "mastercard": .masterCard, "amex": .amex, "jcb": .JCB, "unionpay": .chinaUnionPay, "discover": .discover
]

/** Apple's payment sheet, for companies that take its payment data themselves. Each stays open until it is completed. */
public class ApplePayModule: Module {
  private var sheets: [String: Sheet] = [:]

  public func definition() -> ModuleDefinition {
    Name("ApplePayBridge")

    AsyncFunction("isApplePayAvailable") { () -> Bool in
      return PKPaymentAuthorizationController.canMakePayments()
    }

    AsyncFunction("present") { (request: SheetRequest, promise: Promise) in
      let sheet = Sheet(promise)
      self.sheets[sheet.id] = sheet
      sheet.onEnd = { [weak self, id = sheet.id] in self?.sheets[id] = nil }
      sheet.present(request)
    }.runOnQueue(.main)

    AsyncFunction("completeApplePay") { (id: String, success: Bool) in
      self.sheets[id]?.complete(success)
    }.runOnQueue(.main)
  }
}

private class Sheet: NSObject, PKPaymentAuthorizationControllerDelegate {
  let id = UUID().uuidString
  var onEnd: (() -> Void)?
  /** Whoever waits for the person; nobody once they have answered. */
  private var promise: Promise?
  private var controller: PKPaymentAuthorizationController?
  private var finish: ((PKPaymentAuthorizationResult) -> Void)?

  init(_ promise: Promise) {
    self.promise = promise
  }

  func present(_ wanted: SheetRequest) {
    let request = PKPaymentRequest()
    request.merchantIdentifier = wanted.merchantIdentifier
    request.supportedNetworks = wanted.supportedNetworks.compactMap { networks[$0] }
    request.merchantCapabilities = .threeDSecure
    request.countryCode = wanted.countryCode
    request.currencyCode = wanted.currencyCode
    request.paymentSummaryItems = [
      PKPaymentSummaryItem(label: wanted.payee, amount: NSDecimalNumber(string: wanted.price))
    ]
    let controller = PKPaymentAuthorizationController(paymentRequest: request)
    controller.delegate = self
    self.controller = controller
    controller.present { isShown in
      if isShown { return }
      self.promise?.reject("CONTROLLER_ERROR", "The sheet can't be shown")
      self.end()
    }
  }

  func complete(_ success: Bool) {
    finish?(PKPaymentAuthorizationResult(status: success ? .success : .failure, errors: nil))
    finish = nil
  }

  func paymentAuthorizationController(
    _ controller: PKPaymentAuthorizationController,
    didAuthorizePayment payment: PKPayment,
    handler completion: @escaping (PKPaymentAuthorizationResult) -> Void
  ) {
    finish = completion
    let token = payment.token
    promise?.resolve([
      "paymentData": (try? JSONSerialization.jsonObject(with: token.paymentData)) ?? [String: Any](),
      "paymentMethod": [
        "displayName": token.paymentMethod.displayName ?? "",
        "network": token.paymentMethod.network?.rawValue ?? ""
      ],
      "transactionIdentifier": token.transactionIdentifier,
      "__applePayTxId": id
    ] as [String: Any])
    promise = nil
  }

  /** Also when the person has closed it. */
  func paymentAuthorizationControllerDidFinish(_ controller: PKPaymentAuthorizationController) {
    controller.dismiss()
    promise?.resolve()
    end()
  }

  private func end() {
    promise = nil
    onEnd?()
  }
}
