using Modules.Init;
using Tirro.Shell;

namespace Tirro.Browser;

/// <summary>Finding a song, by its name, its chords or a playlist.</summary>
internal static class SongsFeature
{
    public static Feature Of(Configuration configuration)
    {
        var assets = configuration.Content.ContentAssets;
        return new()
        {
            Pages =
            [
                new("play", "Songs", () => PlayPageScene.Build(new() { StaticAssets = assets })) { Icon = "songs" },
                .. PlaylistPage.Entries(assets),
            ],
            Lasting = [static () => new("Greeting") { new SongsPageIAM() }],
        };
    }
}
