using Modules.Audio;
using Orvo.Core.Utility;
using Orvo.Remoting.Analytics;

namespace Tirro.Events.Karaoke;

/// <summary>The state of the play-along page, which is reported with each event.</summary>
internal abstract class KaraokeEvent : SongPlayEvent
{
    public string? TuningType;
    public string? DeviceOrientation;
    public string? Action;
    public PermissionState MicPermission;
    public string? Stream;

    /// <summary>Part of the report's format, but never set.</summary>
    public string? InputQualityIndex;
    public Routing AudioRouting;
    public string? ChordDetectionEnabled;
    public string? CurrentChord;
}

/// <summary>Reported for each action on the page, such as a pause or a jump.</summary>
[EventName("player")]
internal sealed class KaraokePlayerEvent : KaraokeEvent;

/// <summary>Reports what the page at the end of a song shows.</summary>
internal abstract class EndScreenBaseEvent : ITypedEvent
{
    public EndScreenPanel EndScreenPanelType;

    /// <summary>What the end screen asks for or shows.</summary>
    public enum EndScreenPanel
    {
        MicrophonePermission,
        PermissionGranted,
        SpeakersOn,
        Score,
    }
}

/// <summary>Reported when the end screen explains why the learner couldn't be heard, or that they can be heard
/// now.</summary>
[EventName("enter")]
internal sealed class EndScreenEvent : EndScreenBaseEvent;

/// <summary>Reports the result of a song.</summary>
internal abstract class EndScreenScoreEvent : EndScreenBaseEvent
{
    public string? SongId;

    /// <summary>Each chord with how often it was heard, such as "C3,G0,Am2".</summary>
    public string? ScoreData;
}

/// <summary>Reported when the end screen shows how often each chord was heard.</summary>
[EventName("enter")]
internal sealed class EndScreenResultEvent : EndScreenScoreEvent;

/// <summary>Reported when the learner has rated how well they played a song, or skipped the rating.</summary>
internal sealed class SongSelfAssessmentEvent : ITypedEvent
{
    public string? SongId;
    public int Stars;
}

/// <summary>Reported when the page with a song's results is opened.</summary>
internal sealed class ResultScreenChordEvent : ITypedEvent
{
    public string? SongId;

    /// <summary>The song's chords, separated by commas.</summary>
    public string? Chords;
}
