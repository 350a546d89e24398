using Backend;
using Orvo.Remoting.Storage;

namespace Modules.Init;

/// <summary>Creates providers for content that is packaged with the app, and updated from the server.</summary>
internal static class Delivered
{
    public static string Document(string file) => File.ReadAllText(Path.Combine(Folders.Packaged, file));

    /// <summary>Creates a provider. The packaged files are available even if the server has never answered.</summary>
    public static OfflineAssetProviderObject Assets(
        string name, long mostCached, params string[] packaged) => new()
    {
        Name = name, UriPrefix = $"https://{CloudHosts.Content}/{name}/", CacheByteSizeLimit = (int)mostCached,
        EmbeddedTextPriority = EmbeddedAssetPriority.Fallback,
        EmbeddedTextAssets =
        [
            .. packaged.Select(
                file => new EmbeddedTextAsset(file, () => Document(Path.Combine(name, file)))),
        ],
    };
}
