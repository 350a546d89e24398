using Modules.Content.Music;
using Orvo.Music;
using Orvo.Music.Instrument;
using Orvo.Music.Strum;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>How a song is strummed or picked. Each step of a bar has a sign: the icon of a stroke, or the name of a
/// string.</summary>
internal sealed class SongStrumming(ISongMusicAttributes song, IStrummingPattern pattern, TuningType tuning)
{
    public const string DownIcon = "arrow-down";

    /// <summary>One stroke down on each beat, used where the pattern doesn't fit.</summary>
    private static readonly StrokeType[] DownOnEachBeat = [StrokeType.Downstroke, StrokeType.None];

    private readonly string[] _pickedStrings =
        [.. UkuleleModel.TranslateStrings(song.Picking, tuning).Select(ChordNames.GetPrintedName)];

    /// <summary>The title of the strumming pattern, or the picked strings, such as "Picked G C E A".</summary>
    public string Name => _pickedStrings.Length > 0 ? $"Picked {string.Join(' ', _pickedStrings)}" : pattern.Title;

    /// <summary>The number of strings that are picked in a bar; 0 if the song is strummed.</summary>
    public int PicksPerBar => _pickedStrings.Length;

    /// <summary>Returns whether a sign is the name of a string, not the icon of a stroke.</summary>
    public static bool IsString(string sign) => sign.Length > 0 && char.IsUpper(sign[0]);

    /// <summary>Returns the signs of a bar: the icon of a stroke, the name of a string, or "" for no stroke. In a bar
    /// with another metre there is one stroke on each beat.</summary>
    /// <param name="bar">The index of the bar, from the first one that is played.</param>
    /// <param name="metre">The metre of the bar.</param>
    public IReadOnlyList<string> GetSigns(int bar, TimeSignature metre)
    {
        if (metre.Beats != song.TimeSignature.Beats)
            return GetStrokeIcons(DownOnEachBeat, 0, 2 * metre.Beats);
        if (_pickedStrings.Length > 0)
            return _pickedStrings;
        var strokes = pattern.Strokes.Select(static stroke => stroke.Type).ToArray();
        var steps = metre.Beats * strokes.Length / Math.Max(1, pattern.Duration);
        return GetStrokeIcons(strokes, bar * steps, steps);
    }

    /// <summary>Returns the icons of some strokes, from an index on. A pattern may be longer than a bar.</summary>
    private static string[] GetStrokeIcons(StrokeType[] strokes, int first, int count) =>
    [
        .. Enumerable.Range(first, strokes.Length > 0 ? count : 0).Select(i => strokes[i % strokes.Length] switch
        {
            StrokeType.Downstroke => DownIcon,
            StrokeType.Upstroke => "arrow-up",
            StrokeType.Muted => "close",
            _ => "",
        }),
    ];
}
