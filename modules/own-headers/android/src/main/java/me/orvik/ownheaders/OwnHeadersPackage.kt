package me.orvik.ownheaders

import android.app.Application
import android.content.Context
import com.facebook.react.modules.network.CustomClientBuilder
import com.facebook.react.modules.network.NetworkingModule
import expo.modules.core.interfaces.ApplicationLifecycleListener
import expo.modules.core.interfaces.Package
import okhttp3.Interceptor
import okhttp3.Response

/**
 * A server can lead a request on to another one, and Android takes all headers there but the authorization. Those that
 * tell of the phone, the card and the person stay with the server that was called.
 */
class OwnHeadersPackage : Package {
  override fun createApplicationLifecycleListeners(context: Context): List<ApplicationLifecycleListener> = listOf(
    object : ApplicationLifecycleListener {
      override fun onCreate(application: Application) {
        NetworkingModule.setCustomClientBuilder(CustomClientBuilder { it.addNetworkInterceptor(WithoutOwnHeaders) })
      }
    }
  )
}

private object WithoutOwnHeaders : Interceptor {
  override fun intercept(chain: Interceptor.Chain): Response {
    val request = chain.request()
    if (request.url.host == chain.call().request().url.host) return chain.proceed(request)
    val stripped = request.newBuilder()
    request.headers.names().filter { it.startsWith("x-orvik-", ignoreCase = true) }.forEach { stripped.removeHeader(it) }
    return chain.proceed(stripped.build())
  }
}
