using ContentBuilder.Strings;

namespace ContentBuilder.Sounds;

/// <summary>How each open string has to sound, for every tuning that the tuner knows.</summary>
internal static class Tones
{
    /// <summary>Somewhat longer than the time after which the tuner plays them again.</summary>
    private const double Seconds = 2.2;

    private static readonly int[] Notes = [50, 55, 59, 60, 62, 64, 66, 67, 69, 71];

    public static IEnumerable<Piece> Pieces =>
        Notes.Select(static note => new Piece($"tones/{note}", () => [Tone(note)]));

    private static float[] Tone(int note)
    {
        StringInstrument ukulele = new(note < 60 ? Body.Baritone : Body.Ukulele);
        ukulele.Pluck(0, 0, new(note) { Seconds = Seconds, Brightness = 2200 });
        return Room.Parlour.Mono(ukulele.Sound(Seconds), 0.12).FadeOut(0.5).Level(0.2);
    }
}
