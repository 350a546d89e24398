using Tirro.Model;

namespace Tirro.Learning;

/// <summary>Which of the things that a learner does are steps towards which chest.</summary>
internal sealed class ChallengeProgress(IDailyChallengeManager challenge)
{
    /// <summary>Whoever does a lesson again has played its song or practised its chords all the same. It only isn't
    /// their next lesson.</summary>
    public void OnActivityFinished(FinishedActivity activity)
    {
        if (TypeOf(activity.Kind) is { } type)
            challenge.ProgressChallenge(type, 1);
        if (activity.Address.IsLessonOfPath && !activity.IsRepeated)
            challenge.ProgressChallenge(ChallengeType.CompleteNextLessons, 1);
    }

    public void OnXpEarned(int xp) => challenge.ProgressChallenge(ChallengeType.EarnXP, xp);

    public void OnLevelReached(ProgressionCategory category) => challenge.ProgressChallenge(
        category switch
        {
            ProgressionCategory.Chords => ChallengeType.GainLevelInChords,
            ProgressionCategory.Routine => ChallengeType.GainLevelInRoutine,
            ProgressionCategory.Skill => ChallengeType.GainLevelInSkills,
            _ => ChallengeType.GainLevelInSongs,
        },
        1);

    public void OnPracticeSessionCompleted() => challenge.ProgressChallenge(ChallengeType.CompletePracticeSession, 1);

    private static ChallengeType? TypeOf(ActivityKind activity) => activity switch
    {
        ActivityKind.Tuning => ChallengeType.TuneUkulele,
        ActivityKind.Song => ChallengeType.PlaySongs,
        ActivityKind.Strumming => ChallengeType.CompleteStrummingPractices,
        ActivityKind.Jam => ChallengeType.JamAlongToJamTrack,
        ActivityKind.ChordQuiz => ChallengeType.CompleteQuizzes,
        ActivityKind.ChordMinute or ActivityKind.ChordChallenge or ActivityKind.Chords =>
            ChallengeType.CompleteChordPractices,
        _ => null,
    };
}
