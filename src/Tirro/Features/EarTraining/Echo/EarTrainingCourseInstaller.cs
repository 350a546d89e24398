/*
 * Builds the pitch retention lesson: each melody id becomes a challenge whose name and prompt clip
 * come from the catalog passed in.
 */
namespace Tirro.EarTraining;

/// <summary>Creates the lessons in which tunes are played back.</summary>
internal sealed class EarTrainingCourseInstaller(IMelodyCatalog melodyCatalog)
{
    /// <summary>
    /// The order of these ids is the order of the tunes in the lesson.
    /// </summary>
    public IReadOnlyList<string> Lesson1_Melodies { get; init; } = [.. MelodyCatalog.Ids];

    public EarTrainingLesson Lesson1_PitchRetention() => new(
        "PitchRetention", "Pitch Retention",
        "Pitch retention is the ability to remember a note or series of notes in your head. It's important for singing "
        + "in tune and playing music by ear.",
        [.. Lesson1_Melodies.Select(id => new EchoChallenge(
            id, melodyCatalog.GetMelody(id).MelodyId, "", melodyCatalog.GetMelody(id), new("empty", [], null), 0))]);
}
