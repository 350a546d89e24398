/*
 * Describes the chord library's menu entry and builds its page in two steps. The private Build
 * creates the scene data with the videos and subscribes the analytics to it before the view
 * exists; the public one only builds the view, so its callers bring scene data with their own
 * subscriptions.
 */
using Tirro.Shell;
using Tirro.VideoLessons;

namespace Tirro.Practice;

/// <summary>The page on which learners look up chords.</summary>
internal static class ChordLibraryPage
{
    /// <summary>
    /// Ends in a slash so that a chord can be appended; the entry trims it.
    /// </summary>
    public const string PageUrl = "chordlibrary/";

    public static PageEntry Entry { get; } =
        new(PageUrl.TrimEnd('/'), "Chord library", Build) { MenuIcon = "chord-grid", GrowsWithWindow = true };

    private static SceneObject Build()
    {
        ChordLibraryPageSceneData sceneData = new(PageUrl)
        {
            ChordDatabase = VideoFiles.LibraryVideos, ChordDatabaseBaritone = VideoFiles.BaritoneLibraryVideos,
        };
        ChordLibraryAnalytics.Subscribe(sceneData);
        return Build(sceneData);
    }

    public static SceneObject Build(ChordLibraryPageSceneData sceneData) =>
        ViewPage.Build("Chord library", page => new ChordLibraryPageView
        {
            SceneData = sceneData,
            ViewContainer = new(page, () => new ChordLibraryPageViewContent(sceneData.HasVideos).Object),
        });
}
