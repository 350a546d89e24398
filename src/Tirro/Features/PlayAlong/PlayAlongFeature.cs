using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>The pages to play a song and to see its results.</summary>
internal static class PlayAlongFeature
{
    public static Feature Entry { get; } = new()
    {
        Pages =
        [
            new("karaoke/player", "Play along", PlayAlongScene.Build) { IsPreloaded = true, GrowsWithWindow = true },
            ResultScreenView.Entry,
        ],
        Routes = [new("karaoke", static () => new KaraokeRouter())],
    };
}
