using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>The page on which learners look up chords.</summary>
internal static class ChordLibraryPage
{
    public const string Address = "chordlibrary/";

    public static PageEntry Entry { get; } =
        new(Address.TrimEnd('/'), "Chord library", Build) { MenuIcon = "chord-grid", GrowsWithWindow = true };

    private static SceneObject Build()
    {
        ChordLibraryPageSceneData sceneData = new(Address) { ChordDatabase = VideoFiles.Chords };
        ChordLibraryAnalytics.Subscribe(sceneData);
        return Build(sceneData);
    }

    public static SceneObject Build(ChordLibraryPageSceneData sceneData) =>
        ViewPage.Of("Chord library", page => new ChordLibraryPageView
        {
            SceneData = sceneData,
            ViewContainer = new(page, () => new ChordLibraryPageViewContent(sceneData.HasVideos).Object),
        });
}
