package me.orvik.seeddecompressor

import android.system.Os
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File
import java.io.FileOutputStream
import java.util.zip.GZIPInputStream

class SeedDecompressorModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("SeedDecompressor")

    // Inflated beside the target and renamed: an interrupted run leaves no half file that passes for a whole one.
    AsyncFunction("gunzipBundledAssetToPath") { assetName: String, destinationPath: String ->
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      val partial = File("$destinationPath.inflating")
      try {
        GZIPInputStream(context.assets.open(assetName)).use { packed ->
          FileOutputStream(partial).use { file ->
            packed.copyTo(file)
            file.fd.sync()
          }
        }
        Os.rename(partial.path, destinationPath)
      } finally {
        partial.delete()
      }
    }
  }
}
