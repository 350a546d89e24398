/*
 * Registers the jam page and builds its exercise, so that finishing it completes the progression
 * and leaving early skips it.
 */
using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>The page on which the learner plays along with backing tracks.</summary>
internal static class JamPage
{
    public const string PageUrl = "practice/jam/";

    /// <summary>
    /// The route drops the closing slash of the URL: "practice/jam/" becomes "practice/jam".
    /// </summary>
    public static PageEntry Entry { get; } = new(PageUrl.TrimEnd('/'), "Jam", Build) { GrowsWithWindow = true };

    private static SceneObject Build() => ViewPage.Build("Jam", static page => new JamExerciseView
    {
        SceneData = new() { OnExerciseCompleted = { Progression.Complete }, OnLeftEarly = { Progression.Skip } },
        ViewContainer = new(page, static () => new JamExerciseViewContent().Object),
    });
}
