/*
 * Holds the data of a lesson and the learner's place in it. The factory method turns melody ids
 * into challenges, and the view model combines the lesson with an index and a stage.
 */
namespace Tirro.EarTraining;

/// <summary>One tune to play back.</summary>
internal sealed record EchoChallenge(
    string ChallengeId, string Name, string Description, MelodyClip PromptClip, MelodyClip ResponseClip,
    float TimeLimit);

internal sealed record EchoLesson(
    string LessonId, string Name, string Description, IReadOnlyList<EchoChallenge> Challenges)
{
    /// <summary>
    /// Keeps the order of the ids. The list is filled at once, so the catalog must already know
    /// each melody.
    /// </summary>
    public static EchoLesson Lesson1_PitchRetention(IMelodyCatalog melodyCatalog, IEnumerable<string> melodies) => new(
        "PitchRetention", "Pitch Retention",
        "Pitch retention is the ability to remember a note or series of notes in your head. It's important for singing "
        + "in tune and playing music by ear.",
        [.. melodies.Select(id => new EchoChallenge(
            id, melodyCatalog.GetMelody(id).MelodyId, "", melodyCatalog.GetMelody(id), new("empty", [], null), 0))]);
}

/// <summary>What the learner does with a tune, in this order.</summary>
internal enum EarTrainingChallengeStage
{
    Title,
    Listen,

    /// <summary>Hears it in the head.</summary>
    Audiate,
    Echo,
    Feedback,
    Completed,
}

internal sealed record EarTrainingLessonViewModel(
    EchoLesson Lesson, int ChallengeIndex, EarTrainingChallengeStage ChallengeStage)
{
    public int ChallengeCount => Lesson.Challenges.Count;

    /// <summary>
    /// Valid just for an index from 0 to ChallengeCount - 1; an empty lesson has no valid index.
    /// </summary>
    public EchoChallenge Challenge => Lesson.Challenges[ChallengeIndex];
}
