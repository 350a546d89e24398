namespace Tirro.Model;

/// <summary>What an objective of the daily challenge counts. ChallengeProgressTracker counts it, and
/// DailyChallengeTemplateConfig has the objectives of each type, and the page to which they lead.</summary>
public enum ChallengeType
{
    CompleteNextLessons,
    EarnXP,
    CompleteChordPractices,
    CompleteStrummingPractices,
    CompleteQuizzes,
    TuneUkulele,
    PlaySongs,
    SpendTimeStrumming,
    SpendTimeLearning,
    CompletePracticeSession,
    FinishSongWithFullStars,
    PlaySongFromFeaturedCollection,
    JamAlongToJamTrack,
    GainLevelInChords,
    GainLevelInSkills,
    GainLevelInSongs,
    GainLevelInRoutine,
    DoNotTrack,
}
