namespace Tirro.EarTraining;

/// <summary>A part of the course: its cards, what explains them, and how well one has to know all earlier topics before
/// it opens.</summary>
internal sealed record CourseTopic(
    string Name, FlashcardPool<EarTrainingChallenge> Pool, IReadOnlyList<EarTrainingExplainer> Explainers,
    float UnlockThreshold = CourseTopic.DefaultThreshold)
{
    public const float DefaultThreshold = 0.8f;
}
