using System.Runtime.InteropServices;
using System.Text;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Tells an X11 desktop that the program has started. Until then it shows a busy pointer.</summary>
internal static unsafe partial class X11Startup
{
    private const string Library = "libX11.so.6";
    private const int ClientMessage = 33;
    private const int PropertyChangeMask = 1 << 22;
    private const int BytesPerMessage = 20;

    /// <summary>The environment variable with the id that the desktop gives to each start.</summary>
    public const string IdVariable = "DESKTOP_STARTUP_ID";

    /// <summary>A message to the desktop, as the library lays it out.</summary>
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private struct Message
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public nuint Window;
        public nuint MessageType;
        public int BitsPerItem;
        public fixed long Data[5];
    }

    /// <summary>Completes the start of this process.</summary>
    public static void Complete(SDL_Window* window)
    {
        Complete(window, Environment.GetEnvironmentVariable(IdVariable) ?? "");
        // A program that is started from here would take the id for its own, and its window might stay behind others.
        SDL_UnsetEnvironmentVariable(SDL_GetEnvironment(), IdVariable);
    }

    /// <summary>Completes a start that has only handed a link to this process.</summary>
    /// <param name="startupId">The id of that start, or empty.</param>
    public static void Complete(SDL_Window* window, string startupId)
    {
        var properties = SDL_GetWindowProperties(window);
        var display = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        if (startupId.Length == 0 || display == 0)
            return;
        Message message = new()
        {
            Type = ClientMessage, BitsPerItem = 8, MessageType = XInternAtom(display, "_NET_STARTUP_INFO_BEGIN", 0),
            Window = (nuint)SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0),
        };
        foreach (var part in Encoding.UTF8.GetBytes(Describe(startupId)).Chunk(BytesPerMessage))
        {
            Span<byte> data = new(message.Data, BytesPerMessage);
            data.Clear();
            part.CopyTo(data);
            XSendEvent(display, XDefaultRootWindow(display), 0, PropertyChangeMask, &message);
            message.MessageType = XInternAtom(display, "_NET_STARTUP_INFO", 0);
        }

        XFlush(display);
    }

    /// <summary>Returns the text of the message, which ends with a zero.</summary>
    private static string Describe(string startupId) =>
        $"remove: ID=\"{startupId.Replace(@"\", @"\\").Replace("\"", "\\\"")}\"\0";

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nuint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport(Library)]
    private static partial nuint XDefaultRootWindow(nint display);

    [LibraryImport(Library)]
    private static partial int XSendEvent(nint display, nuint window, int propagates, nint eventMask, Message* message);

    [LibraryImport(Library)]
    private static partial int XFlush(nint display);
}
