package me.orvik.webdata

import android.content.Context
import android.webkit.CookieManager
import android.webkit.WebSettings
import android.webkit.WebStorage
import android.webkit.WebView
import androidx.webkit.WebStorageCompat
import androidx.webkit.WebViewFeature
import expo.modules.kotlin.Promise
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File

/** What all web views of the app share: their cookies, what pages have stored, and how they call themselves. */
class WebDataModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("WebData")

    AsyncFunction("setCookie") { url: String, cookie: String, promise: Promise ->
      val cookies = CookieManager.getInstance()
      cookies.setCookie(url, cookie) {
        cookies.flush()
        promise.resolve(null)
      }
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("clear") { promise: Promise ->
      // Photos and films that people have taken for a page.
      context.getExternalFilesDir(null)?.listFiles()?.forEach { it.deleteRecursively() }
      deletePagesData {
        val cookies = CookieManager.getInstance()
        cookies.removeAllCookies {
          cookies.flush()
          promise.resolve(null)
        }
      }
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("userAgent") {
      WebSettings.getDefaultUserAgent(context)
    }
  }

  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  private fun deletePagesData(then: () -> Unit) {
    val storage = WebStorage.getInstance()
    if (WebViewFeature.isFeatureSupported(WebViewFeature.DELETE_BROWSING_DATA)) {
      return WebStorageCompat.deleteBrowsingData(storage) { then() }
    }
    // Older web views delete in parts: first what pages have stored, then the cache, then the pages kept for offline use.
    storage.deleteAllData()
    WebView(context).apply { clearCache(true) }.destroy()
    File(context.applicationInfo.dataDir, "app_webview").walk()
      .filter { it.name == "Service Worker" }.toList()
      .forEach { it.deleteRecursively() }
    then()
  }
}
