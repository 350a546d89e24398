namespace Orvo.Music.Instrument;

/// Where the fingers go. Strings are counted from 0, which is the first string of the diagrams.
public interface IFretboardFingering
{
    int StringCount { get; }

    int OpenStringFingerIndex { get; }

    int FretOnStringForChord(string chord, int stringIndex);

    int FingerOnStringForChord(string chord, int stringIndex);

    /// As a note number.
    int PitchForFretOnString(int stringIndex, int fretIndex);
}
