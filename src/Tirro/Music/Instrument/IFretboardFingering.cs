namespace Orvo.Music.Instrument;

/// <summary>The fingerings of chords. Strings are counted from 0, which is string 1 of the diagrams.</summary>
public interface IFretboardFingering
{
    int StringCount { get; }

    int OpenStringFingerIndex { get; }

    int FretOnStringForChord(string chord, int stringIndex);

    int FingerOnStringForChord(string chord, int stringIndex);

    /// <summary>Returns the note number of a fret.</summary>
    int PitchForFretOnString(int stringIndex, int fretIndex);
}
