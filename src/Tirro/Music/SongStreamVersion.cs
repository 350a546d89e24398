namespace Orvo.Core;

/// The renderings that a song's sound can come in.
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
