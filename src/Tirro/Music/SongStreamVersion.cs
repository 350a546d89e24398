namespace Orvo.Core;

/// <summary>The renderings that a song's sound can come in.</summary>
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
