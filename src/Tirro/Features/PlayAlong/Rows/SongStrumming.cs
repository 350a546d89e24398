using Modules.Audio.Tuner;
using Modules.Content.Music;
using Orvo.Music;
using Orvo.Music.Strum;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>How a song is strummed or picked: a sign for each step of a bar.</summary>
internal sealed class SongStrumming(ISongMusicAttributes song, IStrummingPattern pattern, TuningType tuning)
{
    public const string Down = "arrow-down";

    /// <summary>One stroke down on each beat, used where the pattern doesn't fit.</summary>
    private static readonly StrokeType[] Downs = [StrokeType.Downstroke, StrokeType.None];

    private readonly string[] _picked =
        [.. UkuleleModel.TranslateStrings(song.Picking, tuning).Select(ChordNames.GetPrintedName)];

    public string Name => _picked.Length > 0 ? $"Picked {string.Join(' ', _picked)}" : pattern.Title;

    /// <summary>The number of strings that are picked in a bar; 0 if the song is strummed.</summary>
    public int Picks => _picked.Length;

    /// <summary>Whether a sign is the name of a string, not the icon of a stroke.</summary>
    public static bool IsString(string symbol) => symbol.Length > 0 && char.IsUpper(symbol[0]);

    /// <summary>The signs of a bar: the icon of a stroke, the name of a string, or "" for no stroke. In a bar with
    /// another metre there is one stroke on each beat.</summary>
    /// <param name="bar">Counted from the first bar that is played.</param>
    /// <param name="metre">The metre of the bar.</param>
    public IReadOnlyList<string> SignsOf(int bar, TimeSignature metre)
    {
        if (metre.Beats != song.TimeSignature.Beats)
            return Signs(Downs, 0, 2 * metre.Beats);
        if (_picked.Length > 0)
            return _picked;
        var strokes = pattern.Strokes.Select(static stroke => stroke.Type).ToArray();
        var steps = metre.Beats * strokes.Length / Math.Max(1, pattern.Duration);
        return Signs(strokes, bar * steps, steps);
    }

    /// <summary>The icons of some strokes, from an index on. A pattern may be longer than a bar.</summary>
    private static string[] Signs(StrokeType[] strokes, int first, int count) =>
    [
        .. Enumerable.Range(first, strokes.Length > 0 ? count : 0).Select(i => strokes[i % strokes.Length] switch
        {
            StrokeType.Downstroke => Down,
            StrokeType.Upstroke => "arrow-up",
            StrokeType.Muted => "close",
            _ => "",
        }),
    ];
}
