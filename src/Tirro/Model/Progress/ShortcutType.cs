namespace Tirro.Model;

/// <summary>The page that a shortcut of the daily challenge opens.</summary>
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
