using Modules.Audio;
using Orvo.Core.Utility;
using Orvo.Remoting.Analytics;

namespace Tirro.Events.Karaoke;

internal abstract class KaraokeEvent : SongPlayEvent
{
    public string? TuningType;
    public string? DeviceOrientation;
    public string? Action;
    public PermissionState MicPermission;
    public string? Stream;

    /// <summary>Not set today.</summary>
    public string? InputQualityIndex;
    public Routing AudioRouting;
    public string? ChordDetectionEnabled;
    public string? CurrentChord;
}

[EventName("player")]
internal sealed class KaraokePlayerEvent : KaraokeEvent;

internal abstract class EndScreenBaseEvent : ITypedEvent
{
    public EndScreenPanel EndScreenPanelType;

    public enum EndScreenPanel
    {
        MicrophonePermission,
        PermissionGranted,
        SpeakersOn,
        Score,
    }
}

/// <summary>The end screen explains why the learner couldn't be heard, or that they can be heard now.</summary>
[EventName("enter")]
internal sealed class EndScreenEvent : EndScreenBaseEvent;

internal abstract class EndScreenScoreEvent : EndScreenBaseEvent
{
    public string? SongId;
    public string? ScoreData;
}

/// <summary>The end screen shows how often each chord was heard.</summary>
[EventName("enter")]
internal sealed class EndScreenResultEvent : EndScreenScoreEvent;

internal sealed class SongSelfAssessmentEvent : ITypedEvent
{
    public string? SongId;
    public int Stars;
}

internal sealed class ResultScreenChordEvent : ITypedEvent
{
    public string? SongId;
    public string? Chords;
}
