using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// Brings the finished picture into the window: by the graphics card or, where there is none, by plain copying.
internal static unsafe class WindowRenderer
{
    private const uint NameOfRenderer = 0x1F01;

    /// Stand-ins for a graphics card. They take five times the work of a copy.
    private static readonly string[] StandIns = ["llvmpipe", "softpipe", "SwiftShader"];

    public static SDL_Renderer* Create(SDL_Window* window)
    {
        var renderer = SDL_CreateRenderer(window, (Utf8String)null);
        if (renderer is null || !StandIns.Any(OpenGlName().Contains))
            return renderer;
        SDL_DestroyRenderer(renderer);
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        return SDL_CreateRenderer(window, "software");
    }

    /// Empty where another interface draws.
    private static string OpenGlName()
    {
        var address = SDL_GL_GetCurrentContext() is null ? 0 : SDL_GL_GetProcAddress("glGetString");
        return address == 0
            ? ""
            : Marshal.PtrToStringUTF8(((delegate* unmanaged[Cdecl]<uint, nint>)address)(NameOfRenderer)) ?? "";
    }
}
