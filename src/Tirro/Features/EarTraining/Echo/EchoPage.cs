using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>The page on which learners hear short tunes and play them back.</summary>
internal static class EchoPage
{
    public const string Address = EarTrainingFeature.Address + "echo/";

    public static PageEntry EntryWith(IAssetProvider assets) =>
        new(Address.TrimEnd('/'), "Play it back", () => Build(new(assets))) { GrowsWithWindow = true };

    private static SceneObject Build(EarTrainingPageSceneData sceneData) =>
        ViewPage.Of("Play it back", page => new EarTrainingPageView
        {
            SceneData = sceneData,
            ViewContainer = new(page, static () => new EarTrainingPageViewContent().Object),
        });
}
