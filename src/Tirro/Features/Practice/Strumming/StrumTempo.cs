using System.Globalization;

namespace Tirro.Practice;

/// <summary>The tempo in which a pattern begins, and the fastest one that the page offers, which is at most twice
/// that.</summary>
internal readonly record struct StrumTempo(float Whole, float Wanted)
{
    private const float DefaultBpm = 120;
    private const float MinBpm = 20;
    private const float MaxBpm = 300;

    /// <summary>Where both or one of them is missing, the other one or the usual tempo stands for it.</summary>
    public static StrumTempo Of(float? whole, float? wanted)
    {
        var start = wanted ?? whole ?? DefaultBpm;
        return new(Math.Clamp(whole ?? DefaultBpm, start, 2 * start), start);
    }

    /// <summary>None for what nobody can play.</summary>
    public static float? Parse(string? text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var tempo) ? Playable(tempo) : null;

    public static float? Playable(float tempo) => tempo is >= MinBpm and <= MaxBpm ? tempo : null;
}
