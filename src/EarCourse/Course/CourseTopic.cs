namespace Tirro.EarTraining;

/// <summary>A topic of the course: its cards, its explanations, and how well the learner has to know all earlier topics
/// before it opens.</summary>
internal sealed record CourseTopic(
    string Name, FlashcardPool<EarTrainingChallenge> Pool, IReadOnlyList<EarTrainingExplainer> Explainers,
    float UnlockThreshold = CourseTopic.DefaultThreshold)
{
    /// <summary>How well earlier topics have to be known, from 0 to 1, if the document doesn't say it.</summary>
    public const float DefaultThreshold = 0.8f;
}
