namespace Tirro.EarTraining;

/// <summary>One tune to play back.</summary>
internal sealed record EchoChallenge(
    string ChallengeId, string Name, string Description, MelodyClip PromptClip, MelodyClip ResponseClip,
    float TimeLimit);

internal sealed record EarTrainingLesson(
    string LessonId, string Name, string Description, IReadOnlyList<EchoChallenge> Challenges);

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
    EarTrainingLesson Lesson, int ChallengeIndex, EarTrainingChallengeStage ChallengeStage)
{
    public int ChallengeCount => Lesson.Challenges.Count;

    public EchoChallenge Challenge => Lesson.Challenges[ChallengeIndex];
}
