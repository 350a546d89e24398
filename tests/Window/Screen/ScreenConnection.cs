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

    /// <summary>A window with this title that is shown, or none. Titles stand where every program writes them alike;
    /// those that xdotool reads depend on the language, and it can't read each.</summary>
    public nint Find(string title)
    {
        if (XQueryTree(_display, XDefaultRootWindow(_display), out _, out _, out var windows, out var count) == 0)
            return 0;
        nint found = 0;
        for (var i = 0; i < count && found == 0; i++)
        {
            if (IsShown(windows[i]) && TitleOf(windows[i]) == title)
                found = windows[i];
        }

        if (windows is not null)
            XFree(windows);
        return found;
    }

    public void Dispose() => XCloseDisplay(_display);

    private bool IsShown(nint window) =>
        XGetWindowAttributes(_display, window, out var attributes) != 0
        && attributes.MapState == WindowAttributes.Viewable;

    private string? TitleOf(nint window)
    {
        // As many as 1,024 words of four bytes, of any type.
        if (XGetWindowProperty(
                _display, window, XInternAtom(_display, "_NET_WM_NAME", 0), 0, 1024, 0, 0, out _, out _, out _, out _,
                out var text) != 0 || text == 0)
        {
            return null;
        }

        var title = Marshal.PtrToStringUTF8(text);
        XFree((void*)text);
        return title;
    }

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

    [LibraryImport(Library)]
    private static partial nint XDefaultRootWindow(nint display);

    [LibraryImport(Library)]
    private static partial int XQueryTree(
        nint display, nint window, out nint root, out nint parent, out nint* children, out int count);

    [LibraryImport(Library)]
    private static partial int XGetWindowAttributes(nint display, nint window, out WindowAttributes attributes);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport(Library)]
    private static partial int XGetWindowProperty(
        nint display, nint window, nint property, nint offset, nint length, int delete, nint wantedType, out nint type,
        out int format, out nint count, out nint bytesAfter, out nint value);

    [LibraryImport(Library)]
    private static partial int XFree(void* data);

    /// <summary>What the system tells of a window; all but one field is left out.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 136)]
    private struct WindowAttributes
    {
        public const int Viewable = 2;

        [FieldOffset(92)]
        public int MapState;
    }
}
