using ContentBuilder.Songs;

namespace ContentBuilder.Playing;

/// <summary>Some bars again and again, so recorded that nobody hears where they start over.</summary>
internal static class Round
{
    private const int Blend = Track.Rate / 50;

    /// <summary>Seconds before the first beat, where everything has almost died away.</summary>
    private const double Early = 0.05;

    public static float[][] Play(Bar[] bars, int times, double tempo)
    {
        // One round before it, which rings into the first, and one after it, into which the last one leads.
        Score score = new(0, "", "", tempo, [],
            [bars[0], .. Enumerable.Repeat(bars, times + 2).SelectMany(static round => round), bars[0]])
        {
            Writers = "", Voice = "", Copyrights = [],
        };
        Sheet sheet = new(score, 1);
        Stereo mix = new(sheet.Seconds, Room.Parlour);
        foreach (var name in bars[0].Band)
            Musicians.All[name].Join(mix, sheet, name, 0);
        var (start, end) = ((int)((sheet.Second(1 + bars.Length) - Early) * Track.Rate),
            (int)((sheet.Second(1 + bars.Length * (1 + times)) - Early) * Track.Rate));
        return [.. mix.Finish().Select(channel =>
        {
            var round = channel[start..end];
            for (var i = 0; i < Blend; i++)
                round[i] += (1 - (float)i / Blend) * (channel[end + i] - round[i]);
            return round;
        })];
    }
}
