using System.Globalization;
using System.Text.RegularExpressions;
using Tirro.EarTraining;

namespace ContentBuilder.Course;

/// <summary>A slice of a recording, with its notes. For a chord, these are the root from 0 to 11 and the top note; for
/// a single note, the note and the index of the part that the slice contains.</summary>
internal sealed record SliceModel(
    ChordType Type, int PrimaryNote, int SecondaryNote, ISliceSampler Sampler, string Key);

/// <summary>The recordings from which the course takes its music, and the notes of their slices.</summary>
internal sealed partial class CourseBanks
{
    public required SampleBank Bass { get; init; }

    public required SampleBank Uke { get; init; }

    public required SampleBank Percussion { get; init; }

    public required SampleBank Piano { get; init; }

    /// <summary>The recording of single notes in ascending order. The first slice is silent, for rests.</summary>
    public required SampleBank BasicMelody { get; init; }

    public IReadOnlyList<SliceModel> PianoChords => field ??= ParseSlices(Piano);

    public IReadOnlyList<SliceModel> UkeChords => field ??= ParseSlices(Uke);

    public IReadOnlyList<SliceModel> Melody => field ??=
    [
        .. BasicMelody.SlicesLayout.Select((slice, i) => new SliceModel(
            ChordType.Single, BasicMelody.StartingRoot + i / BasicMelody.Subdivide, i % BasicMelody.Subdivide,
            BasicMelody, slice.Name)),
    ];

    public ILookup<int, SliceModel> BassNotesPerChroma => field ??= Bass.SlicesLayout.Select(slice =>
    {
        var note = Number(slice.Name.Split('_')[^1]);
        return new SliceModel(ChordType.Single, note, note, Bass, slice.Name);
    }).ToLookup(static slice => slice.PrimaryNote % 12);

    /// <summary>Reads the chords from the names of the slices. "minor_55_9" is A minor with the top note 64.</summary>
    private static SliceModel[] ParseSlices(SampleBank chordBank) => [.. chordBank.SlicesLayout.Select(slice =>
    {
        var name = ChordPattern().Match(slice.Name);
        if (!name.Success)
            throw new FormatException($"The slice {slice.Name} names no chord.");
        var (position, root) = (Number(name.Groups["position"].Value), Number(name.Groups["root"].Value));
        return new SliceModel(
            name.Groups["type"].Value == "major" ? ChordType.Major : ChordType.Minor, root % 12, position + root,
            chordBank, slice.Name);
    })];

    private static int Number(string digits) => int.Parse(digits, CultureInfo.InvariantCulture);

    [GeneratedRegex(@"(?<type>major|minor)_(?<position>\d+)_(?<root>\d+)")]
    private static partial Regex ChordPattern();
}
