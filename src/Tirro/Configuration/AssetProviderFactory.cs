using Backend;
using Orvo.Remoting.Storage;

namespace Modules.Init;

/// <summary>Creates providers for content that is packaged with the app, and updated from the server.</summary>
internal static class AssetProviderFactory
{
    public static string ReadPackagedText(string file) => File.ReadAllText(Path.Combine(Folders.Packaged, file));

    /// <summary>Creates a provider. The packaged files are available even if the server has never answered.</summary>
    public static OfflineAssetProviderObject Create(string name, long maxCacheBytes, params string[] packagedFiles)
    {
        var texts = packagedFiles.Select(
            file => new EmbeddedTextAsset(file, () => ReadPackagedText(Path.Combine(name, file))));
        return new()
        {
            Name = name, UriPrefix = $"https://{CloudHosts.Content}/{name}/", CacheByteSizeLimit = (int)maxCacheBytes,
            EmbeddedTextPriority = EmbeddedAssetPriority.Fallback, EmbeddedTextAssets = [.. texts],
        };
    }
}
