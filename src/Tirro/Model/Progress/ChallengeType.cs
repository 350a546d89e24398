namespace Tirro.Model;

/// <summary>What an objective of the daily challenge counts.</summary>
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
