using SkiaSharp;

namespace Engine;

/// <summary>Parses the path data of SVG files.</summary>
internal static class PathData
{
    public static SKPath Parse(string data) =>
        SKPath.ParseSvgPathData(data) ?? throw new FormatException("Not a path: " + data[..Math.Min(40, data.Length)]);
}
