using Backend;
using Modules.Audio.Player;
using Modules.Init;
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Ostra.Cloud.Attribution;

namespace Tirro;

/// <summary>The configuration of the released app.</summary>
public static class Deployment
{
    public const string DownloadPage = "https://tirro.example/download";

    public const string ShopPage = "https://tirro.example/shop";

    /// <summary>The page that explains what happens to a deleted account.</summary>
    public const string DeletionHelpPage = "https://tirro.example/help/delete-account";

    /// <summary>The path of the learner's progress in the cloud.</summary>
    public const string StoragePath = "apps/tirro";

    private const long Megabyte = 1 << 20;

    public static Configuration Load() => new()
    {
        // Without an id in Apple's store. The last three are paths in the cloud.
        AppIdentity = new("", "example.tirro", StoragePath, "shared", "tov/v1"),
        Content = Content,
        Deeplink = new(
            [CloudLinks.Scheme, $"https://{CloudHosts.Links}/"], [$"https://{CloudHosts.Links}/{CloudLinks.Shared}"],
            ""),
        Support = new("help@tirro.example"), ServicePlugins = [new AttributionService()],
    };

    private static ContentConfiguration Content => new()
    {
        StrummingDefinitions = AssetProviderFactory.ReadPackagedText("music/strumming.json"),
        AudioPlayerPrefab = SongPlayerFactory.Build,
        InstrumentDefinition =
        [
            Ukulele(TuningType.Standard, "standard", "Ukulele", [69, 64, 60, 67], ["G", "C", "E", "A"]),
            Ukulele(TuningType.LowG, "low-g", "Ukulele, low G", [69, 64, 60, 55], ["G", "C", "E", "A"]),
            Ukulele(TuningType.D, "d", "Ukulele in D", [71, 66, 62, 69], ["A", "D", "F#", "B"]),
            Ukulele(TuningType.Baritone, "baritone", "Baritone ukulele", [64, 59, 55, 50], ["D", "G", "B", "E"]),
        ],
        ImageAssets = AssetProviderFactory.Create("images", 200 * Megabyte),
        ContentAssets = WithRedirects(
            AssetProviderFactory.Create("pages", 20 * Megabyte, "ProgressionConfig.json", "activity_nodes.json")),
        TemplatesAssets = WithRedirects(
            AssetProviderFactory.Create("templates", 20 * Megabyte, "onboarding.xml", "popup.xml")),
    };

    /// <summary>Creates a ukulele tuning. The pitches begin with the first string, which belongs to the last peg; the
    /// labels begin with the first peg.</summary>
    private static InstrumentDefinitions Ukulele(
        TuningType tuning, string chords, string name, int[] pitches, string[] labels) =>
        new(tuning, $"music/chords-{chords}.xml", new(name, pitches, labels));

    /// <summary>Lets the remote configuration replace single files by others, such as for an experiment.</summary>
    private static RemoteConfigurableAssetMiddleware WithRedirects(OfflineAssetProviderObject assets) => new()
    {
        Assets = assets, RewriteOptionKeyPrefix = $"t3_redirect_{assets.Name}",
    };
}
