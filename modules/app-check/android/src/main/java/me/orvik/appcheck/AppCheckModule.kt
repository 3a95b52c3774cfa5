package me.orvik.appcheck

import android.content.pm.PackageManager
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Tells whether another app is installed; the system answers only for those in the manifest's queries. */
class AppCheckModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("AppCheck")

    Function("isPackageInstalled") { packageName: String ->
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      try {
        context.packageManager.getPackageInfo(packageName, 0)
        true
      } catch (notInstalled: PackageManager.NameNotFoundException) {
        false
      }
    }
  }
}
