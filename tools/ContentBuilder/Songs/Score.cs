namespace ContentBuilder.Songs;

/// <summary>A song as it is written. The first bar counts in.</summary>
internal sealed record Score(int Id, string Title, string Artist, double Tempo, string[] Tags, Bar[] Bars)
{
    private readonly double[] _starts = StartsOf(Bars, 60 / Tempo);

    public required string Writers { get; init; }

    /// <summary>What has the tune.</summary>
    public required string Voice { get; init; }

    /// <summary>Where the band plays.</summary>
    public string Room { get; init; } = "parlour";

    /// <summary>By country; "default" holds wherever no other does.</summary>
    public required (string Country, string Text)[] Copyrights { get; init; }

    public bool IsNew { get; init; }

    /// <summary>Whoever has it in a playlist still sees its name, but nobody can play it.</summary>
    public bool IsWithdrawn { get; init; }

    public Metre Metre => Bars[0].Metre;

    public string Strum => Bars[0].Strum;

    /// <summary>The first beat of a bar, in seconds at the song's own tempo. One empty bar follows the last, since the
    /// players stop a little before the end.</summary>
    public double Second(int bar) => _starts[bar];

    public double End => _starts[^1];

    /// <summary>The tempo counts the beats of the first metre.</summary>
    public double BeatOf(int bar) => 60 / Tempo * Metre.Unit / Bars[Math.Min(bar, Bars.Length - 1)].Metre.Unit;

    private static double[] StartsOf(Bar[] bars, double beat)
    {
        double second = 0;
        return
        [
            0, .. bars.Append(bars[^1])
                .Select(bar => second += bar.Metre.Beats * beat * bars[0].Metre.Unit / bar.Metre.Unit),
        ];
    }
}
