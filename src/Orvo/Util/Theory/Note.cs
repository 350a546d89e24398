using System.Text.RegularExpressions;

namespace Tamsil.Theory;

/// <summary>A pitch in hundredths of a semitone, the cents. Note 60 is the C in the middle of a piano, 69 the A that
/// people tune to.</summary>
public readonly partial record struct Note : IFormattable
{
    private const int Semitone = 100;
    private const int Octave = 12;
    private const int ConcertA = 69;

    public static readonly Note None = new(ushort.MaxValue);

    private readonly ushort _cents;

    public Note(ushort cents) => _cents = cents;

    /// <summary>By pitch class.</summary>
    public static IReadOnlyList<string> SharpNotes { get; } =
        ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];

    public static IReadOnlyList<string> FlatNotes { get; } =
        ["C", "Db", "D", "Eb", "E", "F", "Gb", "G", "Ab", "A", "Bb", "B"];

    public bool IsNone => _cents == ushort.MaxValue;

    public bool HasValue => !IsNone;

    /// <summary>The nearest one; −1 for no note.</summary>
    public int Number => IsNone ? -1 : (_cents + Semitone / 2) / Semitone;

    /// <summary>How far from the nearest one, −50 to 49.</summary>
    public int Cents => IsNone ? 0 : _cents - Number * Semitone;

    public static Note FromNoteNumber(int number) => new(unchecked((ushort)(number * Semitone)));

    public static Note FromFrequency(float frequency, float a4)
    {
        var cents = Math.Round(ConcertA * Semitone + Octave * Semitone * Math.Log2(frequency / a4));
        return new(double.IsPositiveInfinity(cents) ? (ushort)0 : (ushort)cents);
    }

    /// <summary>As "A4" or "Bb"; without an octave it is the bare pitch class. What follows the name doesn't
    /// matter.</summary>
    public static Note FromString(string text)
    {
        var match = NamePattern().Match(text);
        if (!match.Success)
            throw new InvalidDataException($"Unknown note '{text}'");
        var number = "C D EF G A B".IndexOf(char.ToUpperInvariant(text[0]))
            + match.Groups["accidental"].Value switch { "#" => 1, "b" => -1, _ => 0 };
        // The flat C of no octave is the B above it: there is nothing below the first C.
        return FromNoteNumber(match.Groups["octave"] is { Success: true } octave
            ? number + (int.Parse(octave.ValueSpan) + 1) * Octave : (number + Octave) % Octave);
    }

    /// <summary>Of equal ones the last.</summary>
    public static Note Lowest(params Note[] notes) => notes.Aggregate(static (a, b) => b.Number <= a.Number ? b : a);

    public static Note Highest(params Note[] notes) => notes.Aggregate(static (a, b) => b.Number >= a.Number ? b : a);

    public static int CentDifference(Note a, Note b) => a._cents - b._cents;

    public static int SemitoneDifference(Note a, Note b) =>
        (int)Math.Round(CentDifference(a, b) / (double)Semitone);

    public float GetFrequency(int referenceNote, float referenceFrequency) =>
        IsNone ? 0
        : MathF.Pow(2, (_cents - referenceNote * Semitone) / (float)(Octave * Semitone)) * referenceFrequency;

    public Note Transpose(int semitones) => IsNone ? None : new(unchecked((ushort)(_cents + semitones * Semitone)));

    public PitchClassSet IntervalWith(Note other) =>
        IsNone ? PitchClassSet.None
        : PitchClassSet.FromChromas(
            0, (int)MathF.Floor((CentDifference(other, this) + Semitone / 2) / (float)Semitone));

    public override string ToString() => ToString("N", null);

    /// <summary>The letters of the format ask for: L a lower-case name, S sharps instead of flats, V accidentals as
    /// words, E both spellings, O the octave, P the frequency.</summary>
    public string ToString(string? format, IFormatProvider? provider)
    {
        if (IsNone)
            throw new InvalidOperationException("No note has no name.");
        format = string.IsNullOrEmpty(format) ? "N" : format;
        var (names, others) = format.Contains('S') ? (SharpNotes, FlatNotes) : (FlatNotes, SharpNotes);
        var octave = format.Contains('O') ? $"{Number / Octave - 1}" : "";
        var text = Spell(names[Number % Octave], format);
        text += !format.Contains('E') ? octave
            : "/" + Spell(others[Number % Octave], format) + (octave.Length > 0 ? " " + octave : "");
        return format.Contains('P')
            ? text + string.Create(provider, $" ({GetFrequency(ConcertA, 440):F2} Hz)") : text;
    }

    private static string Spell(string name, string format)
    {
        var letter = format.Contains('L') ? name[..1].ToLowerInvariant() : name[..1];
        return letter + (!format.Contains('V') ? name[1..]
            : name[1..] switch { "#" => " sharp", "b" => " flat", _ => "" });
    }

    [GeneratedRegex("^(?<note>[a-gA-G])(?<accidental>[#b])?(?<octave>[1-9][0-9]?)?")]
    private static partial Regex NamePattern();
}
