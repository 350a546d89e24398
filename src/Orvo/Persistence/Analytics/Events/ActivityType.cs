namespace Orvo.Remoting.Analytics;

public enum EventCategory
{
    Activity,
    TirroPage,
}

/// <summary>The kinds of activities in reports. Most belong to activities that this application doesn't have.</summary>
public enum ActivityType
{
    Page,
    Panel,
    SongPlay,
    VideoPlay,
    Workout,
    Drilldown,
    Exercise,
    SongDetails,
    Tuner,
    ChordPerfect,
    OneMinuteChanges,
    PerfectFastChanges,
    Scale,
    Strumming,
    Riff,
    ChordStudy,
    AnchorFinger,
    FingerStyle,
    FingerStretching,
    LittleFinger,
    Hammering,
    OpenPosition,
    AlternativePicking,
    Blind,
    ThumbMuting,
    StandUp,
    PowerChords,
    ChordProgression,
    Metronome,
}
