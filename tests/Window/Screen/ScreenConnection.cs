using System.Runtime.InteropServices;
using SkiaSharp;

namespace Window.Tests;

/// <summary>Answers at once what is asked many times a second: starting xdotool for it would take longer than drawing a
/// page.</summary>
internal sealed unsafe partial class ScreenConnection : IDisposable
{
    private const string Library = "libX11.so.6";

    private readonly nint _display;

    /// <summary>Without this a question about a window that has just closed ends the process.</summary>
    static ScreenConnection() => XSetErrorHandler(&Ignore);

    public ScreenConnection(string display)
    {
        _display = XOpenDisplay(display);
        if (_display == 0)
            throw new InvalidOperationException($"There is no screen {display}.");
    }

    /// <summary>None if there is no such window any more.</summary>
    public SKRectI? PlaceOf(nint window) =>
        XGetGeometry(_display, window, out _, out var x, out var y, out var width, out var height, out _, out _) == 0
            ? null
            : SKRectI.Create(x, y, width, height);

    public void Dispose() => XCloseDisplay(_display);

    [UnmanagedCallersOnly]
    private static int Ignore(nint display, nint error) => 0;

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XOpenDisplay(string name);

    [LibraryImport(Library)]
    private static partial int XCloseDisplay(nint display);

    [LibraryImport(Library)]
    private static partial nint XSetErrorHandler(delegate* unmanaged<nint, nint, int> handler);

    [LibraryImport(Library)]
    private static partial int XGetGeometry(
        nint display, nint window, out nint root, out int x, out int y, out int width, out int height, out int border,
        out int depth);
}
