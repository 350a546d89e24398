using System.Globalization;

namespace Tirro.Practice;

/// <summary>The tempo in which a pattern begins, and the maximum that the page offers, which is at most twice
/// that.</summary>
internal readonly record struct StrumTempo(float Maximum, float Initial)
{
    private const float DefaultBpm = 120;
    private const float MinBpm = 20;
    private const float MaxBpm = 300;

    /// <summary>Combines both tempos. If one is missing, the other or the default is used.</summary>
    public static StrumTempo Of(float? maximum, float? initial)
    {
        var start = initial ?? maximum ?? DefaultBpm;
        return new(Math.Clamp(maximum ?? DefaultBpm, start, 2 * start), start);
    }

    /// <summary>Reads a tempo; null if it isn't one that can be played.</summary>
    public static float? Parse(string? text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var tempo)
            ? ValidOrNull(tempo) : null;

    public static float? ValidOrNull(float tempo) => tempo is >= MinBpm and <= MaxBpm ? tempo : null;
}
