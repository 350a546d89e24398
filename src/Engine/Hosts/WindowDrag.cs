using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Runs frames while the user moves or resizes the window. Windows and macOS don't return to the main loop
/// before that has ended, but SDL's timer reports many times a second that the window needs a new picture.</summary>
internal sealed unsafe class WindowDrag : IDisposable
{
    private readonly Action _runFrame;
    private GCHandle _handle;

    public WindowDrag(Action runFrame)
    {
        _runFrame = runFrame;
        _handle = GCHandle.Alloc(this);
        SDL_AddEventWatch(&OnEvent, GCHandle.ToIntPtr(_handle));
    }

    public void Dispose()
    {
        SDL_RemoveEventWatch(&OnEvent, GCHandle.ToIntPtr(_handle));
        _handle.Free();
    }

    /// <summary>Called for every event, on the thread that it comes from. This one always comes from the main
    /// thread.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool OnEvent(nint self, SDL_Event* e)
    {
        const int whileDragged = 1;
        if (e->Type != SDL_EventType.SDL_EVENT_WINDOW_EXPOSED || e->window.data1 != whileDragged)
            return true;
        try
        {
            (GCHandle.FromIntPtr(self).Target as WindowDrag)?._runFrame();
        }
        catch (Exception error)
        {
            // An exception can't pass through SDL.
            LogOutput.WriteException(error, "A frame while the window was dragged");
        }

        return true;
    }
}
