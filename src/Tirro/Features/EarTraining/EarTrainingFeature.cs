using Modules.Init;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>The pages for ear training: questions about chords, and tunes to play back.</summary>
internal static class EarTrainingFeature
{
    public const string PageUrl = "eartraining/";

    public static Feature Create(Configuration configuration)
    {
        var assets = configuration.Content.ContentAssets;
        return new()
        {
            Pages =
            [
                new(PageUrl.TrimEnd('/'), "Ear training", () => Build(new(assets)))
                {
                    MenuIcon = "ear", AliasRoute = "ear_training",
                },
                EchoPage.CreateEntry(assets),
            ],
        };
    }

    /// <summary>Returns the URL of a single question. Its id is escaped, since it can contain any character.</summary>
    public static string UrlOf(string challengeId) => PageUrl + Uri.EscapeDataString(challengeId);

    /// <summary>Returns the id of the question that a URL names, or "".</summary>
    public static string QuestionOf(Url url) => Uri.UnescapeDataString(url.Path?.Trim('/') ?? "");

    private static SceneObject Build(EarTrainingSceneData sceneData)
    {
        CourseLoader loader = new(sceneData);
        return ViewPage.Build("Ear training", page => new EarTrainingExerciseView
        {
            SceneData = sceneData,
            ViewContainer = new(page, () => new EarTrainingExerciseViewContent(sceneData, loader).Object),
        });
    }
}
