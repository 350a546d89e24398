using Modules.Init;
using Tirro.Shell;

namespace Tirro.EarTraining;

internal static class EarTrainingFeature
{
    public const string Address = "eartraining/";

    public static Feature Of(Configuration configuration)
    {
        var assets = configuration.Content.ContentAssets;
        return new()
        {
            Pages =
            [
                new(Address.TrimEnd('/'), "Ear training", () => Build(new(assets)))
                {
                    MenuIcon = "ear", OtherRoute = "ear_training",
                },
                EchoPage.EntryWith(assets),
            ],
        };
    }

    /// <summary>Returns the address of a single question. Its id is escaped, since it can contain any
    /// character.</summary>
    public static string AddressOf(string challengeId) => Address + Uri.EscapeDataString(challengeId);

    /// <summary>Returns the id of the question that an address names, or "".</summary>
    public static string QuestionOf(Url address) => Uri.UnescapeDataString(address.Path?.Trim('/') ?? "");

    private static SceneObject Build(EarTrainingSceneData sceneData)
    {
        CourseLoader loader = new(sceneData);
        return ViewPage.Of("Ear training", page => new EarTrainingExerciseView
        {
            SceneData = sceneData,
            ViewContainer = new(page, () => new EarTrainingExerciseViewContent(sceneData, loader).Object),
        });
    }
}
