using System.Collections;

namespace Tamsil.Theory;

/// <summary>A set of pitch classes: a chord, a scale or an interval, whatever the octave. The number of a pitch class
/// is called its chroma: C is 0, B is 11. Named sets are on C.</summary>
public readonly partial record struct PitchClassSet : IReadOnlyList<bool>, IFormattable
{
    public const ushort FullMask = (1 << PitchClassCount) - 1;

    /// <summary>The number of pitch classes, one for each semitone of an octave.</summary>
    private const int PitchClassCount = 12;

    /// <summary>The number of middle C. In texts, a set is written as the names of its notes from there on.</summary>
    private const int MiddleC = 60;

    private readonly ushort _mask;

    public PitchClassSet(ushort mask) => _mask = (ushort)(mask & FullMask);

    /// <summary>Creates a set from notes. Those with a negative number are ignored.</summary>
    public PitchClassSet(params IEnumerable<Note> notes)
        : this(MaskOf(notes.Select(static note => note.Number).Where(static number => number >= 0))) { }

    public int Count => PitchClassCount;

    /// <summary>The number of pitch classes in the set. <see cref="Count"/> is always 12, since a list of flags has all
    /// of them.</summary>
    public int CountTrue => PopCount(_mask);

    public int CountFalse => PitchClassCount - CountTrue;

    public bool this[int index] => (_mask >> index % PitchClassCount & 1) != 0;

    public static PitchClassSet operator &(PitchClassSet a, PitchClassSet b) => new((ushort)(a._mask & b._mask));

    public static PitchClassSet operator |(PitchClassSet a, PitchClassSet b) => new((ushort)(a._mask | b._mask));

    public static PitchClassSet FromNotes(params int[] noteNumbers) =>
        new(MaskOf(noteNumbers.Where(static number => number >= 0)));

    public static PitchClassSet FromNotes(params IEnumerable<Note> notes) => new(notes);

    public static PitchClassSet FromBooleans(params IEnumerable<bool> flags) =>
        new(MaskOf(flags.Index().Where(static flag => flag.Item).Select(static flag => flag.Index)));

    public static PitchClassSet FromBitfield(int bits) => new((ushort)(bits & FullMask));

    public static int PopCount(ushort value) => BitOperations.PopCount(value);

    public static int PitchToChroma(Note note) => PitchToChromaNumber(note.Number);

    public static int PitchToChromaNumber(int number) => (number % PitchClassCount + PitchClassCount) % PitchClassCount;

    /// <summary>Returns a note for each pitch class, in the octave that begins with the C of this number.</summary>
    public IEnumerable<Note> GetNotes(int root)
    {
        foreach (var chroma in Chromas)
            yield return Note.FromNoteNumber(root + chroma);
    }

    /// <summary>Transposes the set up by this number of semitones, within the octave.</summary>
    public PitchClassSet Rotate(int semitones)
    {
        var shift = PitchToChromaNumber(semitones);
        return new((ushort)(_mask << shift | _mask >> PitchClassCount - shift));
    }

    /// <summary>Returns the pitch classes that aren't in the set.</summary>
    public PitchClassSet Invert() => new((ushort)~_mask);

    public bool Contains(Note note) => this[PitchToChroma(note)];

    public bool Contains(int chroma) => this[chroma];

    public bool Contains(PitchClassSet other) => (other._mask & ~_mask) == 0;

    /// <summary>Returns the pitch classes that only one of the two sets has.</summary>
    public PitchClassSet Difference(PitchClassSet other) => new((ushort)(_mask ^ other._mask));

    public PitchClassSet RemoveNotes(params IEnumerable<Note> notes) => this & new PitchClassSet(notes).Invert();

    public PitchClassSet AddNotes(params IEnumerable<Note> notes) => this | new PitchClassSet(notes);

    /// <summary>Returns all notes of the set between two notes, upwards or downwards.</summary>
    public Note[] Construct(int startNote, int endNote)
    {
        var set = this;
        var direction = endNote < startNote ? -1 : 1;
        return [.. Enumerable.Range(0, Math.Abs(endNote - startNote) + 1).Select(step => startNote + direction * step)
            .Where(number => set[PitchToChromaNumber(number)]).Select(Note.FromNoteNumber)];
    }

    public IEnumerator<bool> GetEnumerator()
    {
        for (var chroma = 0; chroma < PitchClassCount; chroma++)
            yield return this[chroma];
    }

    public override string ToString() => ToString("UN", null);

    /// <summary>Returns the names of the pitch classes, in the format of notes.</summary>
    public string ToString(string? format, IFormatProvider? formatProvider) =>
        string.Join(' ', GetNotes(MiddleC).Select(note => note.ToString(format, formatProvider)));

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Creates a set from semitones above or below the root.</summary>
    internal static PitchClassSet FromChromas(params IEnumerable<int> steps) =>
        new(MaskOf(steps.Select(PitchToChromaNumber)));

    private IEnumerable<int> Chromas =>
        this.Index().Where(static member => member.Item).Select(static member => member.Index);

    private static ushort MaskOf(IEnumerable<int> numbers) =>
        (ushort)numbers.Aggregate(0, static (mask, number) => mask | 1 << number % PitchClassCount);
}
