using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Parses the path data of SVG files.</summary>
internal static partial class PathData
{
    private const string Library = "libc.so.6";
    private const int NumericMask = 1 << 1;

    public static SKPath Parse(string data)
    {
        // While SDL opens the keyboard under X11, the process has the user's locale, and Skia might expect "10,15".
        var formerLocale = OperatingSystem.IsLinux() ? uselocale(newlocale(NumericMask, "C", 0)) : 0;
        var path = SKPath.ParseSvgPathData(data);
        if (OperatingSystem.IsLinux())
            uselocale(formerLocale);
        return path ?? throw new FormatException("Not a path: " + data[..Math.Min(40, data.Length)]);
    }

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint newlocale(int mask, string name, nint origin);

    [LibraryImport(Library)]
    private static partial nint uselocale(nint locale);
}
