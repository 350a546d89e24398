/*
 * Assembles the feature from the song page, whose scene a lambda builds with the content assets,
 * the entries that PlaylistPage supplies for the same assets, and a persistent object that holds a
 * SongsPageIAM.
 */
using Modules.Init;
using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>The pages to find songs and playlists.</summary>
internal static class SongsFeature
{
    public static Feature Create(Configuration configuration)
    {
        var assets = configuration.Content.ContentAssets;
        return new()
        {
            Pages =
            [
                new("play", "Songs", () => PlayPageScene.Build(new() { StaticAssets = assets }))
                {
                    Icon = "songs", KeepsParameters = true,
                },
                .. PlaylistPage.Entries(assets),
            ],
            PersistentObjects = [static () => new("Greeting") { new SongsPageIAM() }],
        };
    }
}
