using Backend;
using Orvo.Remoting.Storage;

namespace Modules.Init;

/// <summary>Content that comes with the application, and where newer content is.</summary>
internal static class Delivered
{
    public static string Document(string file) => File.ReadAllText(Path.Combine(Folders.Packaged, file));

    /// <summary>What the application can't do without is packaged: it is there even if nobody has ever
    /// answered.</summary>
    public static OfflineAssetProviderObject Assets(string name, long mostCached, params string[] packaged) => new()
    {
        Name = name, UriPrefix = $"https://{CloudHosts.Content}/{name}/", CacheByteSizeLimit = (int)mostCached,
        EmbeddedTextPriority = EmbeddedAssetPriority.Fallback,
        EmbeddedTextAssets =
            [.. packaged.Select(file => new EmbeddedTextAsset(file, () => Document(Path.Combine(name, file))))],
    };
}
