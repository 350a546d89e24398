namespace Orvo.Music.Instrument;

/// <summary>The fingerings of chords. Strings are counted from 0, which is string 1 of the diagrams.</summary>
public interface IFretboardFingering
{
    int StringCount { get; }

    /// <summary>The finger index of a string that isn't held.</summary>
    int OpenStringFingerIndex { get; }

    /// <summary>Returns the fret at which a string is held; 0 if it is open, and negative if it isn't played.</summary>
    int FretOnStringForChord(string chord, int stringIndex);

    /// <summary>Returns the finger that holds a string, counted from 1.</summary>
    int FingerOnStringForChord(string chord, int stringIndex);

    /// <summary>Returns the MIDI note number of a fret.</summary>
    int PitchForFretOnString(int stringIndex, int fretIndex);
}
