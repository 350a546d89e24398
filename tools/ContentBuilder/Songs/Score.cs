namespace ContentBuilder.Songs;

/// A song as it is written. The first bar counts in.
internal sealed record Score(int Id, string Title, string Artist, double Tempo, string[] Tags, Bar[] Bars)
{
    private readonly double[] _starts = StartsOf(Bars, 60 / Tempo);

    public required string Writers { get; init; }

    /// What has the tune.
    public required string Voice { get; init; }

    /// Where the band plays.
    public string Room { get; init; } = "parlour";

    /// By country; "default" holds wherever no other does.
    public required (string Country, string Text)[] Copyrights { get; init; }

    public bool IsNew { get; init; }

    /// Whoever has it in a playlist still sees its name, but nobody can play it.
    public bool IsWithdrawn { get; init; }

    public Metre Metre => Bars[0].Metre;

    public string Strum => Bars[0].Strum;

    /// The first beat of a bar, in seconds at the song's own tempo. One empty bar follows the last, for the players
    /// stop a little before the end.
    public double Second(int bar) => _starts[bar];

    public double End => _starts[^1];

    /// The tempo counts the beats of the first metre.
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
