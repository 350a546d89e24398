/*
 * Turns what happens during practice into steps of the daily challenge. Each handler picks a
 * challenge type and an amount and passes both to the manager, which keeps the counts; nothing is
 * stored here. XP are passed on as the amount earned, while the other events count as 1.
 */
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Challenge;

/// <summary>Translates what the learner does into progress of the daily challenge.</summary>
internal sealed class ChallengeProgressTracker(IDailyChallengeManager challenge)
{
    /// <summary>Counts a finished activity. A repeated lesson still counts as its song or practice, but not as the next
    /// lesson.</summary>
    public void OnActivityFinished(FinishedActivity activity)
    {
        // A kind without a challenge type gives null and is skipped here, but the lesson check
        // below still runs for it.
        if (GetChallengeType(activity.Kind) is { } type)
            challenge.ProgressChallenge(type, 1);
        // This comes on top of the step above: a song finished as a new lesson of a path advances
        // both PlaySongs and CompleteNextLessons by 1.
        if (activity.ActivityUrl.IsLessonOfPath && !activity.IsRepeated)
            challenge.ProgressChallenge(ChallengeType.CompleteNextLessons, 1);
    }

    public void OnXpEarned(int xp) => challenge.ProgressChallenge(ChallengeType.EarnXP, xp);

    /// <summary>
    /// A category that isn't named in the switch counts as songs.
    /// </summary>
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

    private static ChallengeType? GetChallengeType(ActivityKind activity) => activity switch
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
