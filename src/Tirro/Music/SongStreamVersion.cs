namespace Orvo.Core;

/// <summary>The versions of a song's recording.</summary>
public enum SongStreamVersion
{
    NoAudio,
    BandFull,
    BandNoVocals,
    PracticeFull,
    PracticeNoGuitars,
    PracticeNoUkukeles,
    Metronome,
}
