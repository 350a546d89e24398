using ContentBuilder.Chords;
using ContentBuilder.Songs;

namespace ContentBuilder.Playing;

/// <summary>A song as the band has it on its stands: when each beat comes at this speed, and what sounds
/// there.</summary>
internal sealed class Sheet(Score score, double speed)
{
    public Bar[] Bars => score.Bars;

    /// <summary>All end together on its first beat.</summary>
    public int LastBar => score.Bars.Length - 1;

    /// <summary>The recording continues a little after the last bar: the players look for its end there.</summary>
    public double Seconds { get; } = Rendering.Margin + score.End / speed + 0.5;

    public double Beat(int bar) => score.BeatOf(bar) / speed;

    public double Second(int bar, double beat = 0) => Rendering.Margin + score.Second(bar) / speed + beat * Beat(bar);

    public ChordName Chord(int bar, double beat) => Bars[bar].Chords.Last(chord => chord.At <= beat + 1e-6).Name;

    public bool HasPlayer(string name, int bar) => Bars[bar].Band.Contains(name);

    /// <summary>Nobody plays like a clock. The same player is late at the same places, at most this much.</summary>
    public static IEnumerator<double> Lateness(string player, double most = 0.006)
    {
        Random chance = new(player.Sum(static letter => letter));
        while (true)
            yield return most * (chance.NextDouble() + chance.NextDouble() - 1);
    }
}
