namespace ContentBuilder.Course;

internal enum ChordType
{
    None,

    /// <summary>One note.</summary>
    Single,
    Major,
    Minor,
}

/// <summary>A chord. Its root is a number from 0 for C to 11 for B.</summary>
internal sealed record Chord(int Root, ChordType Type)
{
    public bool Matching(SliceModel slice) => slice.PrimaryNote == Root && slice.Type == Type;
}

/// <summary>A major key. Its degrees are counted from 1 to 7.</summary>
internal sealed record Scale(int Root, bool UseSharps)
{
    private static readonly int[] Steps = [0, 2, 4, 5, 7, 9, 11];

    private static readonly string[] Numerals = ["I", "ii", "iii", "IV", "V", "vi", "vii"];

    private static readonly string[] NotesWithSharps =
        ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];

    private static readonly string[] NotesWithFlats =
        ["C", "Db", "D", "Eb", "E", "F", "Gb", "G", "Ab", "A", "Bb", "B"];

    private static readonly int[] RootsWithFlats = [1, 3, 5, 8, 10];

    public Scale(int root) : this(root, !RootsWithFlats.Contains(root)) { }

    public static string Note(int chroma, bool useSharps) =>
        (useSharps ? NotesWithSharps : NotesWithFlats)[chroma % Octave];

    /// <summary>Returns the half tones from the root of the scale to a degree.</summary>
    public static int FunctionalToChroma(int degree) => Steps[Place(degree)];

    public static string Degree(int degree) => Numerals[Place(degree)];

    public static string ChordSuffix(int degree) => degree switch
    {
        2 or 3 or 6 => "m",
        7 => "dim",
        _ => "",
    };

    public static IEnumerable<Chord> TonalProgression(int root, IEnumerable<int> degrees) => degrees.Select(degree =>
        new Chord((root + FunctionalToChroma(degree)) % Octave, ChordSuffix(degree) switch
        {
            "" => ChordType.Major,
            "m" => ChordType.Minor,
            _ => throw new NotSupportedException("Unsupported chord type"),
        }));

    public string ChordLetter(int degree) => Note(Root + FunctionalToChroma(degree), UseSharps);

    /// <summary>Returns the chord of a degree, such as "Em".</summary>
    public string ChordName(int degree) => ChordLetter(degree) + ChordSuffix(degree);

    /// <summary>Returns a degree with its chord, such as "vi (Em)".</summary>
    public string DegreeChordName(int degree) => $"{Degree(degree)} ({ChordName(degree)})";

    private const int Octave = 12;

    private static int Place(int degree) => degree is >= 1 and <= 7 ? degree - 1
        : throw new ArgumentOutOfRangeException(nameof(degree), degree, "Unsupported degree");
}
