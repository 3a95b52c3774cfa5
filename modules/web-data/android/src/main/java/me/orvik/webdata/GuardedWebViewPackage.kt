package me.orvik.webdata

import android.content.ActivityNotFoundException
import android.content.Intent
import android.graphics.Bitmap
import android.net.Uri
import android.util.Log
import android.view.View
import android.webkit.ConsoleMessage
import android.webkit.DownloadListener
import android.webkit.URLUtil
import android.webkit.ValueCallback
import android.webkit.WebChromeClient
import android.webkit.WebView
import com.facebook.react.bridge.ReactApplicationContext
import com.facebook.react.uimanager.ThemedReactContext
import com.facebook.react.uimanager.ViewManager
import com.reactnativecommunity.webview.RNCWebChromeClient
import com.reactnativecommunity.webview.RNCWebView
import com.reactnativecommunity.webview.RNCWebViewManager
import com.reactnativecommunity.webview.RNCWebViewManagerImpl
import com.reactnativecommunity.webview.RNCWebViewPackage
import com.reactnativecommunity.webview.RNCWebViewWrapper

/**
 * The web views of the library, but for what it gives to any page without a word to the person: the camera, as soon as
 * the app may use it, and files in the phone's downloads. `react-native.config.js` puts it in the place of the library's.
 */
class GuardedWebViewPackage : RNCWebViewPackage() {
  override fun createViewManagers(reactContext: ReactApplicationContext): List<ViewManager<*, *>> =
    listOf(GuardedWebViewManager())
}

private class GuardedWebViewManager : RNCWebViewManager() {
  override fun createViewInstance(context: ThemedReactContext): RNCWebViewWrapper =
    RNCWebViewManagerImpl(true).createViewInstance(context, GuardedWebView(context))
}

private class GuardedWebView(context: ThemedReactContext) : RNCWebView(context) {
  private var answering: RNCWebChromeClient? = null

  override fun getWebChromeClient(): WebChromeClient? = answering

  override fun setWebChromeClient(client: WebChromeClient?) {
    answering = client as? RNCWebChromeClient
    answering?.setProgressChangedFilter(progressChangedFilter)
    super.setWebChromeClient(answering?.let { if (fillsScreen(it)) FilmWishes(it) else Wishes(it) })
  }

  /**
   * Android takes a film out of its page for the whole screen as soon as the client's class has this method. So only a
   * client that can show the film may have it.
   */
  private fun fillsScreen(client: RNCWebChromeClient): Boolean =
    client.javaClass.declaredMethods.any { it.name == "onShowCustomView" }

  /** The phone's browser asks whether the person wants the file. Other addresses than the web's could start any app. */
  override fun setDownloadListener(listener: DownloadListener?) {
    super.setDownloadListener { url, _, _, _, _ -> if (URLUtil.isNetworkUrl(url)) openInBrowser(Uri.parse(url)) }
  }

  /** By the selector only browsers take it: this app opens some sites itself, and would begin the download again. */
  private fun openInBrowser(file: Uri) {
    val wish = Intent(Intent.ACTION_VIEW, file).addFlags(Intent.FLAG_ACTIVITY_NEW_TASK)
    wish.selector =
      Intent(Intent.ACTION_VIEW, Uri.fromParts("http", "", null)).addCategory(Intent.CATEGORY_BROWSABLE)
    try {
      context.startActivity(wish)
    } catch (cause: ActivityNotFoundException) {
      Log.w("GuardedWebView", "No browser takes a download", cause)
    }
  }
}

/** What a page may wish for. Android refuses all else, such as the camera. */
private open class Wishes(private val answering: RNCWebChromeClient) : WebChromeClient() {
  override fun onProgressChanged(view: WebView, progress: Int) = answering.onProgressChanged(view, progress)

  override fun onConsoleMessage(message: ConsoleMessage): Boolean = answering.onConsoleMessage(message)

  override fun onShowFileChooser(
    view: WebView,
    callback: ValueCallback<Array<Uri>>,
    wanted: FileChooserParams
  ): Boolean {
    val own = view.context.packageName
    return answering.onShowFileChooser(view, { callback.onReceiveValue(withoutFilesOf(own, it)) }, wanted)
  }

  override fun getDefaultVideoPoster(): Bitmap? = answering.defaultVideoPoster
}

/**
 * The app in which people choose a file can answer with any address, and the web view opens it as this app: also our own
 * records. Of ours only the provider of photos that were taken for a page counts. A user's number may stand before "@".
 */
internal fun withoutFilesOf(own: String, chosen: Array<Uri>?): Array<Uri>? = chosen?.filter {
  val provider = it.authority.orEmpty().substringAfterLast('@')
  it.scheme == "content" && (provider == "$own.fileprovider" || !provider.startsWith(own))
}?.toTypedArray()

private class FilmWishes(private val answering: RNCWebChromeClient) : Wishes(answering) {
  override fun onShowCustomView(view: View, callback: CustomViewCallback) = answering.onShowCustomView(view, callback)

  override fun onHideCustomView() = answering.onHideCustomView()
}
