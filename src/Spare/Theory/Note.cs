using System.Text.RegularExpressions;

namespace Tamsil.Theory;

/// <summary>A pitch in cents, hundredths of a semitone. Note 60 is middle C, 69 the A to which instruments are
/// tuned.</summary>
public readonly partial record struct Note : IFormattable
{
    /// <summary>The number of cents in a semitone.</summary>
    private const int CentsPerStep = 100;

    /// <summary>The number of semitones in an octave.</summary>
    private const int Octave = 12;

    /// <summary>The number of the A to which instruments are tuned.</summary>
    private const int ConcertANumber = 69;

    public static readonly Note None = new(ushort.MaxValue);

    /// <summary>The whole pitch in cents, unlike <see cref="Cents"/>, which is only the distance from the nearest
    /// note.</summary>
    private readonly ushort _pitch;

    public Note(ushort cents) => _pitch = cents;

    /// <summary>The names with sharps, indexed by pitch class.</summary>
    public static IReadOnlyList<string> SharpNotes { get; } =
        ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];

    public static IReadOnlyList<string> FlatNotes { get; } =
        ["C", "Db", "D", "Eb", "E", "F", "Gb", "G", "Ab", "A", "Bb", "B"];

    public bool IsNone => _pitch == ushort.MaxValue;

    public bool HasValue => !IsNone;

    /// <summary>The number of the nearest note, or −1 for no note.</summary>
    public int Number => IsNone ? -1 : (_pitch + CentsPerStep / 2) / CentsPerStep;

    /// <summary>The distance from the nearest note in cents, from −50 to 49.</summary>
    public int Cents => IsNone ? 0 : _pitch - Number * CentsPerStep;

    public static Note FromNoteNumber(int number) => new(unchecked((ushort)(number * CentsPerStep)));

    /// <summary>Returns the note with this frequency in hertz, if instruments are tuned to the given A4.</summary>
    public static Note FromFrequency(float frequency, float a4)
    {
        var cents = Math.Round(ConcertANumber * CentsPerStep + Octave * CentsPerStep * Math.Log2(frequency / a4));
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
        // The position of a letter in this text is its distance from C in semitones.
        var number = "C D EF G A B".IndexOf(char.ToUpperInvariant(text[0]))
            + match.Groups["accidental"].Value switch { "#" => 1, "b" => -1, _ => 0 };
        // Cb without an octave is the B above it, since there is nothing below the first C.
        return FromNoteNumber(match.Groups["octave"] is { Success: true } octave
            ? number + (int.Parse(octave.ValueSpan) + 1) * Octave : (number + Octave) % Octave);
    }

    /// <summary>Returns the lowest note, or the last of several equal ones.</summary>
    public static Note Lowest(params Note[] notes) => notes.Aggregate(static (a, b) => b.Number <= a.Number ? b : a);

    public static Note Highest(params Note[] notes) => notes.Aggregate(static (a, b) => b.Number >= a.Number ? b : a);

    /// <summary>Returns how many cents the first note is above the second.</summary>
    public static int CentDifference(Note a, Note b) => a._pitch - b._pitch;

    public static int SemitoneDifference(Note a, Note b) =>
        (int)Math.Round(CentDifference(a, b) / (double)CentsPerStep);

    /// <summary>Returns the frequency in hertz, for a tuning in which the reference note has the given one.</summary>
    public float GetFrequency(int referenceNote, float referenceFrequency) =>
        IsNone ? 0
        : MathF.Pow(2, (_pitch - referenceNote * CentsPerStep) / (float)(Octave * CentsPerStep)) * referenceFrequency;

    public Note Transpose(int semitones) => IsNone ? None : new(unchecked((ushort)(_pitch + semitones * CentsPerStep)));

    /// <summary>Returns the interval up to another note, as a set of 0 and its number of semitones.</summary>
    public PitchClassSet IntervalWith(Note other) =>
        IsNone ? PitchClassSet.None
        : PitchClassSet.FromChromas(
            0, (int)MathF.Floor((CentDifference(other, this) + CentsPerStep / 2) / (float)CentsPerStep));

    public override string ToString() => ToString("N", null);

    /// <summary>Formats the note. The letters of the format mean: L a lower-case name, S sharps instead of flats, V
    /// accidentals as words, E both spellings, O the octave, P the frequency.</summary>
    public string ToString(string? format, IFormatProvider? provider)
    {
        if (IsNone)
            throw new InvalidOperationException("Note.None has no name.");
        format = string.IsNullOrEmpty(format) ? "N" : format;
        var (names, otherNames) = format.Contains('S') ? (SharpNotes, FlatNotes) : (FlatNotes, SharpNotes);
        var octave = format.Contains('O') ? $"{Number / Octave - 1}" : "";
        var text = FormatName(names[Number % Octave], format);
        text += !format.Contains('E') ? octave
            : "/" + FormatName(otherNames[Number % Octave], format) + (octave.Length > 0 ? " " + octave : "");
        return format.Contains('P')
            ? text + string.Create(provider, $" ({GetFrequency(ConcertANumber, 440):F2} Hz)") : text;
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
