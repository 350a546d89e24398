using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>The chord library, from when it is opened to when it is left.</summary>
internal static class ChordLibraryPage
{
    public const string Address = "chordlibrary/";

    public static PageEntry Entry { get; } =
        new(Address.TrimEnd('/'), "Chord library", Build) { MenuIcon = "chord-grid", GrowsWithWindow = true };

    private static SceneObject Build()
    {
        ChordLibraryPageSceneData sceneData = new(Address) { ChordDatabase = VideoFiles.Chords };
        ChordLibraryAnalytics.Follow(sceneData);
        return Build(sceneData);
    }

    public static SceneObject Build(ChordLibraryPageSceneData sceneData)
    {
        SceneObject page = new("Chord library") { RectNode.Fill() };
        page.Add(new ChordLibraryPageView
        {
            SceneData = sceneData,
            ViewContainer = new()
            {
                Content = () => new ChordLibraryPageViewContent(sceneData.HasVideos).Object, ContentParent = page,
                VisibilityMode = VisibilityAndActiveStatus.ShowWhenEnabled,
            },
        });
        return page;
    }
}
