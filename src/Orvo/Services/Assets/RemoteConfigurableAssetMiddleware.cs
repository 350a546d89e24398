using Modules.Init;

namespace Orvo.Remoting.Storage;

/// <summary>Redirects requests for content to other paths. The remote configuration has tables for this: JSON objects
/// with the new path for each old one.</summary>
public sealed class RemoteConfigurableAssetMiddleware : AssetProviderObject
{
    private RemoteConfigProvider? _provider;

    /// <summary>The builds in which an option for developers is active.</summary>
    [Flags]
    public enum UseDevMode
    {
        Never = 0,
        Editor = 1,
        DevelopmentBuild = 2,
    }

    public required AssetProviderObject Assets { get; init; }

    /// <summary>The prefix of the configuration keys whose values are tables of redirected paths.</summary>
    public required string RewriteOptionKeyPrefix { get; init; }

    /// <summary>Replaces <see cref="RewriteOptionKeyPrefix"/> in the builds that <see cref="ActivateDevKey"/>
    /// names.</summary>
    public string DevRewriteOptionKeyPrefix { get; init; } = "";

    public UseDevMode ActivateDevKey { get; init; }

    /// <summary>A further table, as JSON text, for paths that no other table contains. Only used in the builds that
    /// <see cref="ActivateInjectJson"/> names.</summary>
    public string? DevInjectJson { get; init; }

    public UseDevMode ActivateInjectJson { get; init; }

    public override IAssetProvider Provider => _provider ??= new(
        IsActive(ActivateDevKey) ? DevRewriteOptionKeyPrefix : RewriteOptionKeyPrefix, Assets)
    {
        InjectJson = IsActive(ActivateInjectJson) ? DevInjectJson : null,
    };

    /// <summary>Whether the mode is active, which it never is in a release build.</summary>
    private static bool IsActive(UseDevMode mode) =>
        (mode.HasFlag(UseDevMode.Editor) && CompilerDirectives.ENGINE_EDITOR) ||
        (mode.HasFlag(UseDevMode.DevelopmentBuild) && CompilerDirectives.DEVELOPMENT_BUILD);

    /// <summary>Looks up each path in the tables, and requests the result from the source.</summary>
    public sealed class RemoteConfigProvider(string remoteKeyPrefix, IAssetProvider source) : IAssetProvider
    {
        public string? InjectJson { get; set; }

        public Promise<byte[]> Bytes(string path) => Redirect(path).Then(source.Bytes);

        public Promise<Stream> StreamBytes(string path, string? etag = null) =>
            Redirect(path).Then(target => source.StreamBytes(target, etag));

        public Promise<Texture> Texture(string path) => Redirect(path).Then(source.Texture);

        public Promise<Sprite> Sprite(string path) => Redirect(path).Then(source.Sprite);

        public Promise<string> Text(string path) => Redirect(path).Then(source.Text);

        public Promise<JsonNode> Json(string path) => Redirect(path).Then(source.Json);

        public Promise<Uri> Url(string path) => Redirect(path).Then(source.Url);

        private Promise<string> Redirect(string path) =>
            ServiceManager.DependOn<IRemoteConfig>(typeof(RemoteConfigurableAssetMiddleware))
                .Then(config => Rewrite(config, path));

        private string Rewrite(IRemoteConfig config, string path)
        {
            try
            {
                var tables = config.GetKeysByPrefix(remoteKeyPrefix).Select(config.GetString).Append(InjectJson)
                    .OfType<string>().Where(static text => text.TrimStart().StartsWith('{')).Select(JsonNode.Parse);
                return tables.FirstOrDefault(table => table.Has(path))?[path].AsText ?? path;
            }
            catch (Exception error)
            {
                Log.Error($"[RemoteConfigurableAssetProvider] Failed to rewrite {path} due to {error}");
                return path;
            }
        }
    }
}
