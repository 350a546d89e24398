using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>The program's icon, for its window and its notifications.</summary>
internal static unsafe class WindowIcon
{
    public static string File => Path.Combine(Folders.Packaged, "icon.png");

    /// <summary>Gives the window the program's icon, if there is one. On Windows it has one already: SDL takes the
    /// sizes that fit from the program's own file, while a single picture would be shrunk until nobody recognises
    /// it.</summary>
    public static void ApplyTo(SDL_Window* window)
    {
        if (OperatingSystem.IsWindows())
            return;
        using var picture = SKBitmap.Decode(File);
        if (picture is null)
            return;
        using var pixels = picture.PeekPixels();
        var icon = SDL_CreateSurfaceFrom(
            picture.Width, picture.Height, picture.ColorType == SKColorType.Bgra8888
                ? SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888 : SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888,
            pixels.GetPixels(), pixels.RowBytes);
        SDL_SetWindowIcon(window, icon);
        SDL_DestroySurface(icon);
    }
}
