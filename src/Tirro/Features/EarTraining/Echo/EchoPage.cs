/*
 * Registers the page under its address and builds its view, with the given assets as the source of
 * the recordings.
 */
using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>The page on which learners hear short tunes and play them back.</summary>
internal static class EchoPage
{
    public const string PageUrl = EarTrainingFeature.PageUrl + "echo/";

    /// <summary>
    /// PageUrl ends with a slash, which the entry's path leaves out. The scene is built when the
    /// entry calls the function.
    /// </summary>
    public static PageEntry CreateEntry(IAssetProvider assets) =>
        new(PageUrl.TrimEnd('/'), "Play it back", () => Build(new(assets))) { GrowsWithWindow = true };

    private static SceneObject Build(EarTrainingPageSceneData sceneData) =>
        ViewPage.Build("Play it back", page => new EarTrainingPageView
        {
            SceneData = sceneData,
            ViewContainer = new(page, static () => new EarTrainingPageViewContent().Object),
        });
}
