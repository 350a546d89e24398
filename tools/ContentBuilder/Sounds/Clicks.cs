namespace ContentBuilder.Sounds;

/// <summary>Small wooden blocks that count: the metronome's, and those before a song begins.</summary>
internal static class Clicks
{
    /// <summary>The strumming loop takes this many samples of each.</summary>
    public const int Samples = 16000;

    private static readonly (string Name, double Pitch, double Loudness)[] Blocks =
    [
        ("accent", 1480, 0.13), ("second-accent", 1240, 0.11), ("plain", 990, 0.085), ("count-in", 1180, 0.12),
    ];

    /// <summary>Of a wooden bar: against the lowest, and how fast they fade.</summary>
    private static readonly (double Ratio, double Strength, double Fading)[] Tones =
        [(1, 1, 75), (1.52, 0.5, 110), (2.63, 0.35, 190), (4.4, 0.15, 320)];

    public static IEnumerable<Piece> Pieces =>
        Blocks.Select(static b => new Piece($"clicks/{b.Name}", () => [Block(b.Pitch).Level(b.Loudness)]));

    public static float[] Block(double pitch)
    {
        var sound = new float[Samples];
        Random chance = new(3);
        foreach (var (ratio, strength, fading) in Tones)
        {
            var turn = 2 * Math.PI * ratio * pitch / Track.Rate;
            for (var i = 0; i < sound.Length; i++)
                sound[i] += (float)(strength * Math.Exp(-fading * i / Track.Rate) * Math.Sin(turn * i));
        }

        for (var i = 0; i < Track.Rate / 250; i++)
            sound[i] += (float)(0.4 * (chance.NextDouble() - 0.5) * Math.Exp(-i / 40.0) * Math.Min(1, i / 8.0));
        return sound.FadeOut(0.05);
    }
}
