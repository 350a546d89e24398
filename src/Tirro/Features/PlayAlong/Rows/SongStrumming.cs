using Modules.Content.Music;
using Orvo.Music;
using Orvo.Music.Strum;

namespace Tirro.PlayAlong;

/// <summary>How a song is strummed, or picked: a sign for each place of a bar.</summary>
internal sealed class SongStrumming(ISongMusicAttributes song, IStrummingPattern pattern)
{
    /// <summary>On each beat, the hand comes back up in between.</summary>
    private static readonly StrokeType[] Downs = [StrokeType.Downstroke, StrokeType.None];

    public string Name => song.Picking.Count > 0 ? "Picked" : pattern.Title;

    /// <summary>The icon of a stroke, the name of a string, or "" where the hand only passes by. Where the metre
    /// changes for a while, the pattern doesn't fit.</summary>
    /// <param name="bar">Counted from the first one that is played.</param>
    public IReadOnlyList<string> SignsOf(int bar, TimeSignature metre)
    {
        if (metre.Beats != song.TimeSignature.Beats)
            return Signs(Downs, 0, 2 * metre.Beats);
        if (song.Picking.Count > 0)
            return song.Picking;
        var strokes = pattern.Strokes.Select(static stroke => stroke.Type).ToArray();
        var places = metre.Beats * strokes.Length / Math.Max(1, pattern.Duration);
        return Signs(strokes, bar * places, places);
    }

    /// <summary>Long patterns go on in the next bar.</summary>
    private static string[] Signs(StrokeType[] strokes, int first, int count) =>
    [
        .. Enumerable.Range(first, strokes.Length > 0 ? count : 0).Select(i => strokes[i % strokes.Length] switch
        {
            StrokeType.Downstroke => "arrow-down",
            StrokeType.Upstroke => "arrow-up",
            StrokeType.Muted => "close",
            _ => "",
        }),
    ];
}
