using SkiaSharp;

namespace Engine;

/// <summary>Draws flat, natural and sharp, which the typeface lacks, with a broad and a narrow pen that match the
/// weight of the letters. The paths are for a font size of 1, with the baseline at 0.</summary>
internal static class AccidentalGlyphs
{
    private static readonly Sign Flat = new(
        0.46f, Narrow: "M0.1 -0.8V0.02",
        Broad: "M0.11 -0.34C0.18 -0.47 0.39 -0.47 0.38 -0.3C0.37 -0.16 0.22 -0.07 0.11 -0.01");

    private static readonly Sign Natural = new(
        0.43f, Narrow: "M0.1 -0.8V-0.11M0.33 -0.63V0.06", Broad: "M0.1 -0.47L0.33 -0.53M0.1 -0.18L0.33 -0.24");

    private static readonly Sign Sharp = new(
        0.53f, Narrow: "M0.19 -0.74V0.04M0.34 -0.78V0", Broad: "M0.05 -0.45L0.48 -0.56M0.05 -0.18L0.48 -0.29");

    private static readonly Dictionary<(char, FontWeight), SKPath> Paths = [];

    private sealed record Sign(float Advance, string Narrow, string Broad);

    public static bool Has(char c) => c is '♭' or '♮' or '♯';

    public static float GetAdvance(char c) => GetSign(c).Advance;

    public static SKPath GetPath(char c, FontWeight weight)
    {
        if (Paths.TryGetValue((c, weight), out var path))
            return path;
        var pen = 0.02f + 0.011f * (int)weight;
        using var narrow = Stroke(GetSign(c).Narrow, pen);
        using var broad = Stroke(GetSign(c).Broad, pen * 1.5f);
        return Paths[(c, weight)] = narrow.Op(broad, SKPathOp.Union);
    }

    private static Sign GetSign(char c) => c switch
    {
        '♭' => Flat,
        '♮' => Natural,
        _ => Sharp,
    };

    private static SKPath Stroke(string data, float width)
    {
        using var line = PathData.Parse(data);
        using SKPaint pen = new() { Style = SKPaintStyle.Stroke, StrokeWidth = width };
        return pen.GetFillPath(line) ?? new SKPath();
    }
}
