using Modules.Content.Music;
using Orvo.Music;
using Orvo.Music.Instrument;
using Orvo.Music.Strum;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>How a song is strummed or picked. Each step of a bar has an icon: a stroke, or the place of a string among
/// the four. Its name would look like a chord.</summary>
internal sealed class SongStrumming(
    ISongMusicAttributes song, IStrummingPattern pattern, TuningType tuning, bool isLeftHanded)
{
    public const string DownIcon = "arrow-down";

    /// <summary>One stroke down on each beat, used where the pattern doesn't fit.</summary>
    private static readonly StrokeType[] DownOnEachBeat = [StrokeType.Downstroke, StrokeType.None];

    private const string StringIcon = "string-";

    private readonly string[] _pickedStrings = [.. song.Picking.Select(name => GetStringIcon(name, isLeftHanded))];

    /// <summary>The title of the strumming pattern, or the picked strings, such as "Picked G C E A".</summary>
    public string Name => PicksPerBar == 0 ? pattern.Title : "Picked " + string.Join(
        ' ', UkuleleModel.TranslateStrings(song.Picking, tuning).Select(ChordNames.GetPrintedName));

    /// <summary>The number of strings that are picked in a bar; 0 if the song is strummed.</summary>
    public int PicksPerBar => _pickedStrings.Length;

    /// <summary>Whether an icon shows a string, not a stroke.</summary>
    public static bool IsString(string icon) => icon.StartsWith(StringIcon, StringComparison.Ordinal);

    /// <summary>Returns the icons of a bar, with "" for no stroke. In a bar with another metre there is one stroke on
    /// each beat.</summary>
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

    /// <summary>Returns the icon of a string, which has the place that the string has in chord diagrams.</summary>
    /// <param name="name">Its name in standard tuning.</param>
    private static string GetStringIcon(string name, bool isLeftHanded)
    {
        var place = (isLeftHanded ? "AECG" : "GCEA").IndexOf(name, StringComparison.Ordinal) + 1;
        return $"{StringIcon}{place}";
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
