namespace Modules.Audio.Chords;

/// <summary>What is wrong with a strum.</summary>
public enum StrumFault
{
    /// <summary>All notes of the chord are there.</summary>
    None,
    /// <summary>The whole instrument is out of tune, or several strings are.</summary>
    OutOfTune,

    /// <summary>One string is out of tune, while the fingers are right.</summary>
    StringOutOfTune,

    /// <summary>Several strings are open that should be held.</summary>
    OpenStrings,

    /// <summary>One string is open that should be held.</summary>
    OpenString,

    /// <summary>One string is about a fret too low. It may be open, or out of tune.</summary>
    LowString,

    /// <summary>A finger is on the wrong string.</summary>
    OtherString,

    /// <summary>A held string doesn't sound.</summary>
    QuietString,

    /// <summary>An open string doesn't sound, since a finger touches it.</summary>
    TouchedString,

    /// <summary>The G string is an octave away from the chosen tuning.</summary>
    OtherG,

    /// <summary>The low G can't be heard. The string may also be tuned to the high G, if another string sounds the
    /// same.</summary>
    NoLowG,

    /// <summary>Another known chord was played.</summary>
    OtherChord,

    /// <summary>The chord may be right, but other sounds are as loud.</summary>
    Noise,

    /// <summary>The chord is wrong, but it isn't known why.</summary>
    Other,
}

/// <summary>The judgement of a strum.</summary>
/// <param name="Fault">What is wrong with it.</param>
/// <param name="StringNote">The open note of the string in question; 0 if it isn't known.</param>
/// <param name="Semitones">How far the instrument or the string is out of tune; negative if it is too low.</param>
/// <param name="Chord">The chord that was played instead, if it is known.</param>
/// <param name="HeldStringNote">The open note of the string that is held instead; 0 if there is none.</param>
public readonly record struct StrumResult(
    StrumFault Fault, int StringNote = 0, float Semitones = 0, string? Chord = null, int HeldStringNote = 0)
{
    /// <summary>Whether the strings have to be tuned first.</summary>
    public bool IsOutOfTune => Traits.IsOutOfTune;

    internal FaultTraits Traits => FaultTraits.Of(Fault);
}
