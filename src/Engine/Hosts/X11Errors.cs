using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;

namespace Engine;

/// <summary>Logs errors of the X library, which would otherwise end the process. They occur when another program's
/// window has just been closed, as with the clipboard.</summary>
internal static unsafe class X11Errors
{
    /// <summary>The details of an error, in the memory layout of the library.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct ErrorEvent
    {
        public int Type;
        public nint Display;
        public nuint Resource;
        public nuint Serial;
        public byte Code;
        public byte Request;
        public byte MinorRequest;
    }

    public static void LogInsteadOfExit()
    {
        if (SDL3.SDL_GetCurrentVideoDriver() == "x11" && NativeLibrary.TryLoad("libX11.so.6", out var library)
            && NativeLibrary.TryGetExport(library, "XSetErrorHandler", out var set))
        {
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<nint, ErrorEvent*, int>, nint>)set)(&OnError);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int OnError(nint display, ErrorEvent* error)
    {
        Log.Message($"[Host] X11 request {error->Request}.{error->MinorRequest} has failed with error {error->Code}");
        return 0;
    }
}
