namespace Tirro.Learn;

/// <summary>Tells whether the learner knows enough chords for a quiz, which needs three.</summary>
internal static class QuizChords
{
    public const int MinChords = 3;

    public static int KnownCount =>
        ActivityDataManager.Instance?.GetLearnedChordsForLearningPathProgress().Distinct().Count() ?? 0;
}
