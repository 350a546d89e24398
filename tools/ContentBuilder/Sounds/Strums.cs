using ContentBuilder.Chords;
using ContentBuilder.Strings;

namespace ContentBuilder.Sounds;

/// <summary>The chords that a learner meets first, each stroked down, up, and with a hand that rests on the
/// strings.</summary>
internal static class Strums
{
    /// <summary>The strumming loop takes two seconds of each.</summary>
    private const double Seconds = 2;

    public static readonly string[] Chords =
    [
        "C", "Cm", "C7", "D", "Dm", "D7", "Eb", "E", "Em", "E7", "F", "Fm", "F7", "F#m", "G", "Gm", "G7", "A", "Am",
        "A7", "Bb", "B", "B7", "Bm", "Am7",
    ];

    private static readonly (StrokeKind Kind, string Name, double Loudness)[] Strokes =
        [(StrokeKind.Down, "down", 0.16), (StrokeKind.Up, "up", 0.13), (StrokeKind.Muted, "muted", 0.09)];

    public static IEnumerable<Piece> Pieces =>
        from chord in Chords
        from stroke in Strokes
        select new Piece($"strums/{chord}-{stroke.Name}", () => [Strum(chord, stroke.Kind).Level(stroke.Loudness)]);

    private static float[] Strum(string chord, StrokeKind kind)
    {
        StringInstrument ukulele = new(Body.Ukulele);
        ukulele.Strum(Tuning.Standard.Notes(ChordName.Parse(chord)), 0, kind);
        return Room.Parlour.Mono(ukulele.Sound(Seconds), 0.12).FadeOut(0.3);
    }
}
