namespace ContentBuilder.Songs;

/// A song as it is written. The first bar counts in.
internal sealed record Score(
    int Id, string Title, string Writers, double Tempo, string Metre, string Strum, string[] Tags, Bar[] Bars)
{
    public int Beats { get; } = int.Parse(Metre.Split('/')[0]);

    /// The first beat of a bar, in seconds at the song's own tempo. One empty bar follows the last, for the players
    /// stop a little before the end.
    public double Second(int bar) => bar * Beats * 60 / Tempo;

    public double End => Second(Bars.Length + 1);
}
