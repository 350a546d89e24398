using System.Text.RegularExpressions;

namespace Tamsil.Theory;

/// <summary>A pitch in cents, hundredths of a semitone. Note 60 is middle C, 69 the A to which instruments are
/// tuned.</summary>
public readonly partial record struct Note : IFormattable
{
    private const int Semitone = 100;
    private const int Octave = 12;
    private const int ConcertA = 69;

    public static readonly Note None = new(ushort.MaxValue);

    private readonly ushort _cents;

    public Note(ushort cents) => _cents = cents;

    /// <summary>The names with sharps, indexed by pitch class.</summary>
    public static IReadOnlyList<string> SharpNotes { get; } =
        ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];

    public static IReadOnlyList<string> FlatNotes { get; } =
        ["C", "Db", "D", "Eb", "E", "F", "Gb", "G", "Ab", "A", "Bb", "B"];

    public bool IsNone => _cents == ushort.MaxValue;

    public bool HasValue => !IsNone;

    /// <summary>The number of the nearest note, or −1 for no note.</summary>
    public int Number => IsNone ? -1 : (_cents + Semitone / 2) / Semitone;

    /// <summary>The distance from the nearest note in cents, from −50 to 49.</summary>
    public int Cents => IsNone ? 0 : _cents - Number * Semitone;

    public static Note FromNoteNumber(int number) => new(unchecked((ushort)(number * Semitone)));

    public static Note FromFrequency(float frequency, float a4)
    {
        var cents = Math.Round(ConcertA * Semitone + Octave * Semitone * Math.Log2(frequency / a4));
        // Infinity would be converted to the value of None.
        return new(double.IsPositiveInfinity(cents) ? (ushort)0 : (ushort)cents);
    }

    /// <summary>Parses a name such as "A4" or "Bb". Without an octave it is the bare pitch class. Anything after the
    /// name is ignored.</summary>
    public static Note FromString(string text)
    {
        var match = NamePattern().Match(text);
        if (!match.Success)
            throw new InvalidDataException($"Unknown note '{text}'");
        var number = "C D EF G A B".IndexOf(char.ToUpperInvariant(text[0]))
            + match.Groups["accidental"].Value switch { "#" => 1, "b" => -1, _ => 0 };
        // Cb without an octave is the B above it, since there is nothing below the first C.
        return FromNoteNumber(match.Groups["octave"] is { Success: true } octave
            ? number + (int.Parse(octave.ValueSpan) + 1) * Octave : (number + Octave) % Octave);
    }

    /// <summary>Returns the lowest note, or the last of several equal ones.</summary>
    public static Note Lowest(params Note[] notes) => notes.Aggregate(static (a, b) => b.Number <= a.Number ? b : a);

    public static Note Highest(params Note[] notes) => notes.Aggregate(static (a, b) => b.Number >= a.Number ? b : a);

    public static int CentDifference(Note a, Note b) => a._cents - b._cents;

    public static int SemitoneDifference(Note a, Note b) =>
        (int)Math.Round(CentDifference(a, b) / (double)Semitone);

    /// <summary>Returns the frequency in hertz, for a tuning in which the reference note has the given one.</summary>
    public float GetFrequency(int referenceNote, float referenceFrequency) =>
        IsNone ? 0
        : MathF.Pow(2, (_cents - referenceNote * Semitone) / (float)(Octave * Semitone)) * referenceFrequency;

    public Note Transpose(int semitones) => IsNone ? None : new(unchecked((ushort)(_cents + semitones * Semitone)));

    /// <summary>Returns the interval as a set of the root and the note above it.</summary>
    public PitchClassSet IntervalWith(Note other) =>
        IsNone ? PitchClassSet.None
        : PitchClassSet.FromChromas(
            0, (int)MathF.Floor((CentDifference(other, this) + Semitone / 2) / (float)Semitone));

    public override string ToString() => ToString("N", null);

    /// <summary>Formats the note. The letters of the format mean: L a lower-case name, S sharps instead of flats, V
    /// accidentals as words, E both spellings, O the octave, P the frequency.</summary>
    public string ToString(string? format, IFormatProvider? provider)
    {
        if (IsNone)
            throw new InvalidOperationException("No note has no name.");
        format = string.IsNullOrEmpty(format) ? "N" : format;
        var (names, otherNames) = format.Contains('S') ? (SharpNotes, FlatNotes) : (FlatNotes, SharpNotes);
        var octave = format.Contains('O') ? $"{Number / Octave - 1}" : "";
        var text = FormatName(names[Number % Octave], format);
        text += !format.Contains('E') ? octave
            : "/" + FormatName(otherNames[Number % Octave], format) + (octave.Length > 0 ? " " + octave : "");
        return format.Contains('P')
            ? text + string.Create(provider, $" ({GetFrequency(ConcertA, 440):F2} Hz)") : text;
    }

    private static string FormatName(string name, string format)
    {
        var letter = format.Contains('L') ? name[..1].ToLowerInvariant() : name[..1];
        return letter + (!format.Contains('V') ? name[1..]
            : name[1..] switch { "#" => " sharp", "b" => " flat", _ => "" });
    }

    [GeneratedRegex("^(?<note>[a-gA-G])(?<accidental>[#b])?(?<octave>[1-9][0-9]?)?")]
    private static partial Regex NamePattern();
}
