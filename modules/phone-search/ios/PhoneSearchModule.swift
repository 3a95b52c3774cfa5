import CoreSpotlight
import ExpoModulesCore
import UniformTypeIdentifiers

struct SearchItem: Record {
  @Field var domain: String
  @Field var title: String
  @Field var displayName: String?
  @Field var description: String
  @Field var keywords: [String]
  @Field var imageUrl: URL?
  @Field var contentUrl: String
}

/** Brands have many entries with one picture. */
private let pictures = NSCache<NSURL, NSData>()
private let patience: TimeInterval = 5

private func loadPicture(_ url: URL?) async -> Data? {
  guard let url else { return nil }
  if let known = pictures.object(forKey: url as NSURL) { return known as Data }
  let request = URLRequest(url: url, timeoutInterval: patience)
  guard let (picture, _) = try? await URLSession.shared.data(for: request) else { return nil }
  pictures.setObject(picture as NSData, forKey: url as NSURL)
  return picture
}

/** Known by its link, which is all that the system tells of the one that somebody chooses. */
private func makeEntry(_ item: SearchItem) async -> CSSearchableItem {
  let facts = CSSearchableItemAttributeSet(contentType: .content)
  facts.title = item.title
  facts.displayName = item.displayName
  facts.contentDescription = item.description
  facts.keywords = item.keywords
  facts.thumbnailData = await loadPicture(item.imageUrl)
  return CSSearchableItem(uniqueIdentifier: item.contentUrl, domainIdentifier: item.domain, attributeSet: facts)
}

private func add(_ items: [SearchItem]) async throws {
  var entries: [CSSearchableItem] = []
  for item in items {
    entries.append(await makeEntry(item))
  }
  try await CSSearchableIndex.default().indexSearchableItems(entries)
}

/** What the phone's own search finds of the app. */
public class PhoneSearchModule: Module {
  /** The link of the result by which somebody came, until the script has followed it. */
  static var chosen: String?

  public func definition() -> ModuleDefinition {
    Name("SpotlightModule")

    AsyncFunction("replaceDomain") { (domain: String, items: [SearchItem]) async throws in
      try await CSSearchableIndex.default().deleteSearchableItems(withDomainIdentifiers: [domain])
      try await add(items)
    }

    AsyncFunction("upsertItems") { (items: [SearchItem]) async throws in
      try await add(items)
    }

    AsyncFunction("clearDomains") { (domains: [String]) async throws in
      try await CSSearchableIndex.default().deleteSearchableItems(withDomainIdentifiers: domains)
    }

    AsyncFunction("getInitialURL") { () -> String? in
      return PhoneSearchModule.chosen
    }

    AsyncFunction("consumePendingURL") {
      PhoneSearchModule.chosen = nil
    }
  }
}
