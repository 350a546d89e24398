using ContentBuilder.Chords;

namespace ContentBuilder.Videos;

/// <summary>Creates the scripts of short videos: how to finger a chord, and strumming patterns to play along
/// with.</summary>
internal static class Clips
{
    private static readonly string[] Chords = ["C", "Am", "F", "C7", "G7", "G"], Patterns = ["4-1", "8-2", "8-1"];

    private static readonly string[] Ordinals = ["", "first", "second", "third", "fourth"];

    public static IEnumerable<Script> All =>
        [.. Chords.Select(static chord => OfChord(chord)), .. Patterns.Select(static id => OfPattern(id))];

    private static Script OfChord(string chord)
    {
        Ukulele ukulele = new(Tuning.Standard);
        var fingers = ukulele.Shape(chord).OrderBy(static part => part.Finger).Select(part =>
        {
            var strings = ukulele.Names[part.Press.First..(part.Press.Last + 1)];
            return new Line($"{Finger.Names[part.Finger]}, {strings[0]} string, {Ordinals[part.Press.Fret]} fret.",
                [$"{part.Finger}>{strings}{part.Press.Fret}"]);
        }).ToArray();
        // The hand and the name are there when the first finger is called.
        fingers[0] = fingers[0] with { Cues = ["neck", chord, .. fingers[0].Cues] };
        return new($"chord-{chord}", [.. fingers, new("Now let it ring.", ["~"])]);
    }

    /// <summary>Creates the script of a pattern, which plays as an endless loop.</summary>
    private static Script OfPattern(string id) => new($"strum-{id}", [new("", ["hand", $"{id}@{Script.LoopTempo}"])])
    {
        IsLoop = true,
    };
}
