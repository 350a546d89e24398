namespace Tirro.EarTraining;

/// <summary>A tune that the learner hears as <see cref="PromptClip"/> and plays back.</summary>
internal sealed record EchoChallenge(
    string ChallengeId, string Name, string Description, MelodyClip PromptClip, MelodyClip ResponseClip,
    float TimeLimit);

/// <summary>A lesson with several tunes.</summary>
internal sealed record EarTrainingLesson(
    string LessonId, string Name, string Description, IReadOnlyList<EchoChallenge> Challenges);

/// <summary>The steps for each tune, in their order.</summary>
internal enum EarTrainingChallengeStage
{
    Title,
    Listen,

    /// <summary>The learner imagines the tune.</summary>
    Audiate,
    Echo,
    Feedback,
    Completed,
}

/// <summary>A lesson, the index of its current tune, and the step that the learner has reached with it.</summary>
internal sealed record EarTrainingLessonViewModel(
    EarTrainingLesson Lesson, int ChallengeIndex, EarTrainingChallengeStage ChallengeStage)
{
    public int ChallengeCount => Lesson.Challenges.Count;

    public EchoChallenge Challenge => Lesson.Challenges[ChallengeIndex];
}
