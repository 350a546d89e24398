using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>Everything that the learner has done and chosen. It is immutable, so every change makes a new
/// one.</summary>
[GenerateCursors]
public sealed record TirroModel(
    ProfileData ProfileData,
    TunePageData TunePage,
    TirrookeData TirrookeData,
    MySongData MySongs,
    ChordPracticeData ChordPracticeData,
    StrumPracticeData StrumPracticeData,
    NotificationData NotificationData,
    InstrumentDefinitionData InstrumentDefinitionData,
    ContentVisitData ContentVisits,
    ProgressionData ProgressionData,
    ChordLibraryData ChordLibraryData,
    PracticeSessionData PracticeSessionData,
    EarTrainingProgress EarTrainingProgress,
    DailyChallengeData DailyChallengeData,
    bool ProfileLoaded)
{
    public TirroModel() : this(
        new(), new(), new(), new(), new(), new(), new(), new(), new(), new(), new(), new(), new(), new(), false)
    {
        UsageData = new();
        ChordHistory = new();
        VideoSubtitles = true;
    }

    [Persist(UserProfile, "usage")]
    public PersistentUsageData UsageData { get; init; }

    [Persist(UserProfile, ChordHistoryData.Key)]
    public ChordHistoryData ChordHistory { get; init; }

    [Persist(Device, "tirro.model/video_subtitles")]
    public bool VideoSubtitles { get; init; }

    /// <summary>Creates an empty model, for another learner or before the profile is loaded again. The song and the
    /// tuner that are open stay open.</summary>
    public TirroModel Reset() => new()
    {
        TunePage = TunePage,
        TirrookeData = new(
            TirrookeData.currentSongId, TirrookeData.songInformation, TirrookeData.chordList, TirrookeData.route),
    };
}
