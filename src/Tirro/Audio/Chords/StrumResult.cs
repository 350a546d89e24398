namespace Modules.Audio.Chords;

/// <summary>What keeps a strum from being the wanted chord.</summary>
public enum StrumFault
{
    /// <summary>All of its notes are there, as far as one can tell.</summary>
    None,
    OutOfTune,

    /// <summary>All fingers are right, but one string has moved.</summary>
    StringOutOfTune,

    /// <summary>Several strings ring open that fingers should hold.</summary>
    OpenStrings,

    /// <summary>One string rings open that a finger should hold.</summary>
    OpenString,

    /// <summary>One string is too low by about a fret. It may ring open, or be held and out of tune.</summary>
    LowString,

    /// <summary>A finger is on another string than it should be.</summary>
    OtherString,

    /// <summary>A string doesn't ring that a finger holds.</summary>
    QuietString,

    /// <summary>A string doesn't ring that no finger should touch.</summary>
    TouchedString,

    /// <summary>The G string is an octave away from where the chosen tuning has it.</summary>
    OtherG,

    /// <summary>The low G doesn't ring. Where other strings have its octave, it may be that one.</summary>
    NoLowG,

    /// <summary>Another chord that the learner knows.</summary>
    OtherChord,

    /// <summary>The chord may be right, but something else is as loud.</summary>
    Noise,
    Other,
}

/// <summary>A strum beside the chord that was wanted.</summary>
/// <param name="Fault">What is the matter with it.</param>
/// <param name="String">The open note of the string that it is about; 0 where nobody can tell which one it is.</param>
/// <param name="Semitones">By how much the instrument is too high, or that string.</param>
/// <param name="Chord">The one that was played instead, where it is known.</param>
/// <param name="Held">The open note of the string that is held instead.</param>
public readonly record struct StrumResult(
    StrumFault Fault, int String = 0, float Semitones = 0, string? Chord = null, int Held = 0)
{
    /// <summary>It is the tuning that has to be mended first.</summary>
    public bool IsOutOfTune => Meaning.IsOutOfTune;

    internal FaultMeaning Meaning => FaultMeaning.Of(Fault);
}
