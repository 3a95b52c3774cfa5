import ExpoModulesCore

/** What our build writes before and after the packed bytes, which alone the system takes. */
private let header = 10
private let trailer = 8

public class SeedDecompressorModule: Module {
  public func definition() -> ModuleDefinition {
    Name("SeedDecompressor")

    // Written beside the target and renamed: an interrupted run leaves no half file that passes for a whole one.
    AsyncFunction("gunzipBundledAssetToPath") { (assetName: String, destinationPath: String) in
      guard let asset = Bundle.main.url(forResource: assetName, withExtension: nil, subdirectory: "seed") else {
        throw Exception(name: "AssetMissing", description: "The app has no \(assetName)")
      }
      let packed = try Data(contentsOf: asset, options: .mappedIfSafe)
      let content = try (packed.dropFirst(header).dropLast(trailer) as NSData).decompressed(using: .zlib)
      try content.write(toFile: destinationPath, options: .atomic)
    }
  }
}
