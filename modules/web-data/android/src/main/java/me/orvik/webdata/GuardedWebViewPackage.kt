package me.orvik.webdata

import android.content.Context
import android.graphics.Bitmap
import android.net.Uri
import android.os.SystemClock
import android.view.GestureDetector
import android.view.KeyEvent
import android.view.MotionEvent
import android.view.View
import android.view.accessibility.AccessibilityManager
import android.webkit.ConsoleMessage
import android.webkit.DownloadListener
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

/** So long after a tap browsers take what a page does for the person's wish. */
private const val TAP_COUNTS_MS = 5_000L

private class GuardedWebView(context: ThemedReactContext) : RNCWebView(context) {
  private var answering: RNCWebChromeClient? = null
  private var tappedAt = -TAP_COUNTS_MS
  private val taps = GestureDetector(context, object : GestureDetector.SimpleOnGestureListener() {
    override fun onSingleTapUp(event: MotionEvent): Boolean {
      tappedAt = SystemClock.uptimeMillis()
      return false
    }
  })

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

  override fun setDownloadListener(listener: DownloadListener?) {
    super.setDownloadListener(DownloadListener { url, userAgent, disposition, type, length ->
      if (isWanted()) listener?.onDownloadStart(url, userAgent, disposition, type, length)
    })
  }

  /** Screen readers press without a touch. */
  private fun isWanted(): Boolean {
    val accessibility = context.getSystemService(Context.ACCESSIBILITY_SERVICE) as AccessibilityManager
    return accessibility.isTouchExplorationEnabled || SystemClock.uptimeMillis() - tappedAt < TAP_COUNTS_MS
  }

  override fun dispatchTouchEvent(event: MotionEvent): Boolean {
    taps.onTouchEvent(event)
    return super.dispatchTouchEvent(event)
  }

  override fun dispatchKeyEvent(event: KeyEvent): Boolean {
    if (event.keyCode == KeyEvent.KEYCODE_ENTER) tappedAt = SystemClock.uptimeMillis()
    return super.dispatchKeyEvent(event)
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
  ): Boolean = answering.onShowFileChooser(view, callback, wanted)

  override fun getDefaultVideoPoster(): Bitmap? = answering.defaultVideoPoster
}

private class FilmWishes(private val answering: RNCWebChromeClient) : Wishes(answering) {
  override fun onShowCustomView(view: View, callback: CustomViewCallback) = answering.onShowCustomView(view, callback)

  override fun onHideCustomView() = answering.onHideCustomView()
}
