namespace Tirro.Model;

/// <summary>Where a daily challenge can be worked at. The numbers are stored in authored data.</summary>
public enum ShortcutType
{
    LearningPath = 0,
    ChordPracticeCollection = 1,
    StrummingPracticeCollection = 2,
    SongsLibrary = 3,
    SongCollection = 4,
    TodaysPractice = 5,
    Tuner = 6,
    Quiz = 7,
    Jam = 8,
}
