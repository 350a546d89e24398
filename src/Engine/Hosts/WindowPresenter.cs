using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Brings the finished picture into the window.</summary>
internal abstract unsafe class WindowPresenter : IDisposable
{
    /// <summary>Straight into the window's own memory, for the picture is drawn by the processor anyway. Where a window
    /// has none, its renderer takes the picture.</summary>
    public static WindowPresenter Create(SDL_Window* window)
    {
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        return SDL_GetWindowSurface(window) is null ? new TexturePresenter(window) : new SurfacePresenter(window);
    }

    /// <summary>Seen beside the picture where that has another shape than the window.</summary>
    public Colour LetterboxColour { get; set; } = Colour.Black;

    /// <summary>The picture has another size, or what the display had of it is lost.</summary>
    public virtual void Reset(int width, int height) { }

    /// <summary>The changed parts of the picture, or all of it, in this place of the window.</summary>
    public abstract void Show(SKPixmap picture, IReadOnlyList<SKRectI> changed, bool isWhole, SDL_Rect place);

    public abstract void Dispose();
}
