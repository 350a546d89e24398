namespace Tirro.Model;

/// What an objective of the daily challenge counts.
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
