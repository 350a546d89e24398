/*
 * Parses three constant SVG outlines once, when the class is first used, and then serves the
 * shared paths and their advance widths by character.
 */
using SkiaSharp;

namespace Engine;

/// Flat, natural and sharp, which the typeface lacks: outlines for a size of 1, with the baseline at 0.
internal static class MusicSigns
{
    private const string Flat =
        "M0.07 -0.78H0.13V-0.36C0.18 -0.41 0.24 -0.43 0.29 -0.43C0.37 -0.43 0.42 -0.38 0.42 -0.3" +
        "C0.42 -0.17 0.27 -0.08 0.07 0.04ZM0.13 -0.07C0.25 -0.15 0.34 -0.21 0.34 -0.3" +
        "C0.34 -0.35 0.31 -0.37 0.27 -0.37C0.21 -0.37 0.16 -0.33 0.13 -0.28Z";

    private const string Natural =
        "M0.08 -0.78H0.14V-0.48L0.36 -0.55V0.16H0.3V-0.13L0.08 -0.06ZM0.14 -0.38V-0.16L0.3 -0.21V-0.43Z";

    private const string Sharp =
        "M0.15 -0.71H0.21V-0.52L0.33 -0.56V-0.75H0.39V-0.58L0.47 -0.61V-0.51L0.39 -0.48V-0.26L0.47 -0.29V-0.19" +
        "L0.39 -0.16V0.04H0.33V-0.14L0.21 -0.1V0.1H0.15V-0.08L0.07 -0.05V-0.15L0.15 -0.18V-0.4L0.07 -0.37V-0.47" +
        "L0.15 -0.5ZM0.21 -0.42V-0.2L0.33 -0.24V-0.46Z";

    /// <summary>
    /// Advances include the side margins: the sharp spans 0.07 to 0.47, so 0.54 leaves 0.07 on both
    /// sides.
    /// </summary>
    private static readonly Dictionary<char, (SKPath Path, float Advance)> Signs = new()
    {
        ['♭'] = (Parse(Flat), 0.45f),
        ['♮'] = (Parse(Natural), 0.44f),
        ['♯'] = (Parse(Sharp), 0.54f),
    };

    /// <summary>
    /// Must list the same characters as the dictionary, since the lookups below throw for others.
    /// </summary>
    public static bool Has(char c) => c is '♭' or '♮' or '♯';

    public static float Advance(char c) => Signs[c].Advance;

    /// <summary>
    /// Returns the cached instance, so a caller that changes or disposes it affects all later
    /// drawing.
    /// </summary>
    public static SKPath Path(char c) => Signs[c].Path;

    private static SKPath Parse(string data)
    {
        var path = SKPath.ParseSvgPathData(data);
        // Makes the inner contour of each sign a hole, whichever direction it runs in.
        path.FillType = SKPathFillType.EvenOdd;
        return path;
    }
}
