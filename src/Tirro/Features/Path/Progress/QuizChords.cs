namespace Tirro.Learning;

/// <summary>A chord quiz asks for three different chords. Once the learner has met so many it is offered, and nowhere
/// before.</summary>
internal static class QuizChords
{
    public const int MinChords = 3;

    public static int KnownCount =>
        ActivityDataManager.Instance?.GetLearnedChordsForLearningPathProgress().Distinct().Count() ?? 0;
}
