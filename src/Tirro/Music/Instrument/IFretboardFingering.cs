namespace Orvo.Music.Instrument;

/// <summary>Where the fingers go. Strings are counted from 0, which is the first string of the diagrams.</summary>
public interface IFretboardFingering
{
    int StringCount { get; }

    int OpenStringFingerIndex { get; }

    int FretOnStringForChord(string chord, int stringIndex);

    int FingerOnStringForChord(string chord, int stringIndex);

    /// <summary>As a note number.</summary>
    int PitchForFretOnString(int stringIndex, int fretIndex);
}
