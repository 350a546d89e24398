namespace Orvo.Core;

/// <summary>The versions of a song's recording: with the whole band or a simpler one for practice, in full or without a
/// part.</summary>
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
