package me.orvik.launchintent

import android.app.Activity
import android.app.Application
import android.content.Context
import android.content.Intent
import android.os.Bundle
import expo.modules.core.interfaces.ApplicationLifecycleListener
import expo.modules.core.interfaces.Package
import expo.modules.core.interfaces.ReactActivityLifecycleListener

/**
 * Android keeps the intent that first started an activity and starts it again by the same one when a killed app is
 * reopened, from the list of recent apps or by its icon. The link or the notification in it would act once more.
 */
class LaunchIntentPackage : Package {
  override fun createApplicationLifecycleListeners(context: Context): List<ApplicationLifecycleListener> = listOf(
    object : ApplicationLifecycleListener {
      override fun onCreate(application: Application) {
        application.registerActivityLifecycleCallbacks(OldIntents)
      }
    }
  )

  override fun createReactActivityLifecycleListeners(activityContext: Context): List<ReactActivityLifecycleListener> =
    listOf(NewIntents())
}

private object OldIntents : Application.ActivityLifecycleCallbacks {
  /** From Android 10 on. The app's own `onCreate` hides the state from everything that runs later. */
  override fun onActivityPreCreated(activity: Activity, state: Bundle?) {
    if (state != null) forget(activity)
  }

  override fun onActivityCreated(activity: Activity, state: Bundle?) {
    if (activity.intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0) forget(activity)
  }

  private fun forget(activity: Activity) {
    if (activity.isTaskRoot) {
      activity.intent = Intent(Intent.ACTION_MAIN).setComponent(activity.componentName)
    }
  }

  override fun onActivityStarted(activity: Activity) = Unit
  override fun onActivityResumed(activity: Activity) = Unit
  override fun onActivityPaused(activity: Activity) = Unit
  override fun onActivityStopped(activity: Activity) = Unit
  override fun onActivitySaveInstanceState(activity: Activity, state: Bundle) = Unit
  override fun onActivityDestroyed(activity: Activity) = Unit
}

/** A link that is tapped before the app has started again comes on top of the old intent. */
private class NewIntents : ReactActivityLifecycleListener {
  private var activity: Activity? = null

  override fun onCreate(activity: Activity, savedInstanceState: Bundle?) {
    this.activity = activity
  }

  override fun onNewIntent(intent: Intent): Boolean {
    activity?.intent = intent
    return false
  }

  override fun onDestroy(activity: Activity) {
    this.activity = null
  }
}
