package me.orvik.googlepay

import android.app.Activity
import com.google.android.gms.wallet.AutoResolveHelper
import com.google.android.gms.wallet.IsReadyToPayRequest
import com.google.android.gms.wallet.PaymentData
import com.google.android.gms.wallet.PaymentDataRequest
import com.google.android.gms.wallet.PaymentsClient
import com.google.android.gms.wallet.Wallet
import com.google.android.gms.wallet.WalletConstants
import expo.modules.kotlin.Promise
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

private const val SHEET = 7301
private const val FAILED = "PAYMENT_FAILED"

/** Google's payment sheet, for companies that take the card's data themselves. Requests and answers are Google's JSON. */
class GooglePayModule : Module() {
  /** Whoever waits for the sheet that is open. */
  private var asked: Promise? = null

  override fun definition() = ModuleDefinition {
    Name("GooglePayBridge")

    AsyncFunction("isReady") { request: String, isTest: Boolean, promise: Promise ->
      clientFor(isTest).isReadyToPay(IsReadyToPayRequest.fromJson(request))
        .addOnSuccessListener { promise.resolve(it) }
        .addOnFailureListener { promise.reject(FAILED, it.message, it) }
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("ask") { request: String, isTest: Boolean, promise: Promise ->
      val sheet = clientFor(isTest).loadPaymentData(PaymentDataRequest.fromJson(request))
      asked?.reject(FAILED, "Another payment was begun", null)
      asked = promise
      AutoResolveHelper.resolveTask(sheet, appContext.throwingActivity, SHEET)
    }.runOnQueue(Queues.MAIN)

    OnActivityResult { _, (code, result, data) ->
      if (code == SHEET) asked?.also { asked = null }?.run {
        when (result) {
          Activity.RESULT_OK -> resolve(data?.let(PaymentData::getFromIntent)?.toJson())
          Activity.RESULT_CANCELED -> resolve(null)
          else -> reject(FAILED, AutoResolveHelper.getStatusFromIntent(data)?.toString(), null)
        }
      }
    }
  }

  private fun clientFor(isTest: Boolean): PaymentsClient {
    val place = if (isTest) WalletConstants.ENVIRONMENT_TEST else WalletConstants.ENVIRONMENT_PRODUCTION
    return Wallet.getPaymentsClient(
      appContext.throwingActivity,
      Wallet.WalletOptions.Builder().setEnvironment(place).build()
    )
  }
}
