package me.orvik.noredirects

import android.app.Application
import android.content.Context
import com.facebook.react.modules.network.CustomClientBuilder
import com.facebook.react.modules.network.NetworkingModule
import expo.modules.core.interfaces.ApplicationLifecycleListener
import expo.modules.core.interfaces.Package

/**
 * A server can lead a request on to another one, and Android takes the body there and all headers but the
 * authorization. So the app hears where it is led, and decides itself.
 */
class NoRedirectsPackage : Package {
  override fun createApplicationLifecycleListeners(context: Context): List<ApplicationLifecycleListener> = listOf(
    object : ApplicationLifecycleListener {
      override fun onCreate(application: Application) {
        NetworkingModule.setCustomClientBuilder(CustomClientBuilder { it.followRedirects(false) })
      }
    }
  )
}
