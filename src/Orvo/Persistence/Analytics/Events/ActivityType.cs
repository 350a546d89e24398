namespace Orvo.Remoting.Analytics;

public enum EventCategory
{
    Activity,
    TirroPage,
}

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
