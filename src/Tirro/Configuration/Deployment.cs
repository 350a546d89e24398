using Backend;
using Modules.Audio.Player;
using Modules.Audio.Tuner;
using Modules.Init;
using Orvo.Remoting.Storage;
using Ostra.Cloud.Attribution;

namespace Tirro;

/// <summary>The values that this application is delivered with.</summary>
public static class Deployment
{
    /// <summary>Where new versions are.</summary>
    public const string DownloadPage = "https://tirro.example/download";

    /// <summary>Where things are sold.</summary>
    public const string ShopPage = "https://tirro.example/shop";

    /// <summary>What becomes of an account that somebody deletes.</summary>
    public const string DeletionHelpPage = "https://tirro.example/help/delete-account";

    /// <summary>Where a learner's progress is, among their things in the cloud.</summary>
    public const string StoragePath = "apps/tirro";

    private const long Megabyte = 1 << 20;

    public static Configuration Load() => new()
    {
        AppIdentity = new("", "example.tirro", StoragePath, "shared", "tov/v1"),
        Content = Content,
        Deeplink = new(
            [CloudLinks.Scheme, $"https://{CloudHosts.Links}/"], [$"https://{CloudHosts.Links}/{CloudLinks.Shared}"],
            ""),
        Support = new("help@tirro.example"), ServicePlugins = [new AttributionService()],
    };

    private static ContentConfiguration Content => new()
    {
        StrummingDefinitions = Delivered.Document("music/strumming.json"), AudioPlayerPrefab = SongPlayer.Build,
        InstrumentDefinition =
        [
            Ukulele(TuningType.Standard, "standard", "Ukulele", [69, 64, 60, 67], ["G", "C", "E", "A"]),
            Ukulele(TuningType.LowG, "low-g", "Ukulele, low G", [69, 64, 60, 55], ["G", "C", "E", "A"]),
            Ukulele(TuningType.D, "d", "Ukulele in D", [71, 66, 62, 69], ["A", "D", "F#", "B"]),
            Ukulele(TuningType.Baritone, "baritone", "Baritone ukulele", [64, 59, 55, 50], ["D", "G", "B", "E"]),
        ],
        ImageAssets = WithPackedPictures(Delivered.Assets("images", 200 * Megabyte)),
        ContentAssets = WithPackedPictures(Redirected(
            Delivered.Assets("pages", 20 * Megabyte, "ProgressionConfig.json", "activity_nodes.json"))),
        TemplatesAssets = Redirected(Delivered.Assets("templates", 20 * Megabyte, "onboarding.xml", "popup.xml")),
    };

    /// <summary>Pitches begin with the first string, which is the last peg; labels with the first peg.</summary>
    private static InstrumentDefinitions Ukulele(
        TuningType tuning, string chords, string name, int[] pitches, string[] labels) =>
        new(tuning, $"music/chords-{chords}.xml", new(name, pitches, labels));

    /// <summary>The remote configuration may lead from one document to another.</summary>
    private static RemoteConfigurableAssetMiddleware Redirected(OfflineAssetProviderObject assets) => new()
    {
        Assets = assets, RewriteOptionKeyPrefix = $"t3_redirect_{assets.Name}",
    };

    /// <summary>For machines whose graphics show them as they are.</summary>
    private static AstcTextureMiddleware WithPackedPictures(AssetProviderObject assets) =>
        new() { AssetSource = assets };
}
