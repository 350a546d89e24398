using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>Everything that the learner has done and chosen. A change puts a copy in its place.</summary>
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

    /// <summary>Of somebody new, or whose progress is read once more. The song or tuner that is open here stays
    /// so.</summary>
    public TirroModel Reset() => new()
    {
        TunePage = TunePage,
        TirrookeData = new(
            TirrookeData.currentSongId, TirrookeData.songInformation, TirrookeData.chordList, TirrookeData.route),
    };
}
