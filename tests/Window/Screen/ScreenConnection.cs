using System.Runtime.InteropServices;
using System.Text;
using SkiaSharp;

namespace Window.Tests;

/// <summary>A direct connection to the X server for frequent queries. Starting xdotool for each would take longer than
/// drawing a page.</summary>
internal sealed unsafe partial class ScreenConnection : IDisposable
{
    private const string Library = "libX11.so.6";

    private readonly nint _display;

    /// <summary>Ignores errors about windows that have just closed, which would otherwise end the process.</summary>
    static ScreenConnection() => XSetErrorHandler(&Ignore);

    public ScreenConnection(string display)
    {
        _display = XOpenDisplay(display);
        if (_display == 0)
            throw new InvalidOperationException($"There is no screen {display}.");
        const int propertyChangeMask = 1 << 22;
        XSelectInput(_display, XDefaultRootWindow(_display), propertyChangeMask);
    }

    /// <summary>Returns the text that programs have sent to the desktop since the last call, in several messages of 20
    /// bytes.</summary>
    public string ReadMessages()
    {
        const int clientMessage = 33;
        StringBuilder text = new();
        while (XPending(_display) > 0)
        {
            XNextEvent(_display, out var message);
            if (message.Type == clientMessage)
                text.Append(Encoding.UTF8.GetString(message.Data, 20));
        }

        return text.ToString();
    }

    /// <summary>Returns the position and size of a window, or null if it is closed.</summary>
    public SKRectI? PlaceOf(nint window) =>
        XGetGeometry(_display, window, out _, out var x, out var y, out var width, out var height, out _, out _) == 0
            ? null
            : SKRectI.Create(x, y, width, height);

    /// <summary>Finds a visible window by its title, or returns 0. It reads the property that all programs set, because
    /// the one that xdotool reads depends on the language.</summary>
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
        // At most 1,024 words of four bytes, of any type.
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
    private static partial int XSelectInput(nint display, nint window, nint eventMask);

    [LibraryImport(Library)]
    private static partial int XPending(nint display);

    [LibraryImport(Library)]
    private static partial int XNextEvent(nint display, out Event next);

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

    /// <summary>An event in the format of the X library.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 192)]
    private struct Event
    {
        [FieldOffset(0)]
        public int Type;

        [FieldOffset(56)]
        public fixed byte Data[20];
    }

    /// <summary>The attributes of a window in the format of the X library, of which only one field is used.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 136)]
    private struct WindowAttributes
    {
        public const int Viewable = 2;

        [FieldOffset(92)]
        public int MapState;
    }
}
