using System.Globalization;

namespace Tirro.Practice;

/// <summary>The range of tempos on a strumming page, in beats a minute.</summary>
/// <param name="Maximum">The fastest tempo that the page offers, at most twice the initial one.</param>
/// <param name="Initial">The tempo in which the pattern begins.</param>
internal readonly record struct StrumTempoRange(float Maximum, float Initial)
{
    private const float DefaultBpm = 120;
    private const float MinBpm = 20;
    private const float MaxBpm = 300;

    /// <summary>Combines both tempos. If one is missing, the other or the default is used.</summary>
    public static StrumTempoRange Of(float? maximum, float? initial)
    {
        var start = initial ?? maximum ?? DefaultBpm;
        return new(Math.Clamp(maximum ?? DefaultBpm, start, 2 * start), start);
    }

    /// <summary>Reads a tempo from a URL; null if the text is no number, or the tempo can't be played.</summary>
    public static float? Parse(string? text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var tempo)
            ? ValidOrNull(tempo) : null;

    public static float? ValidOrNull(float tempo) => tempo is >= MinBpm and <= MaxBpm ? tempo : null;
}
