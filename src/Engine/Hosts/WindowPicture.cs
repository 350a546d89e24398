using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// Brings the finished picture into the window.
internal abstract unsafe class WindowPicture : IDisposable
{
    /// Straight into the window's own memory, for the picture is drawn by the processor anyway. Where a window has
    /// none, its renderer takes the picture.
    public static WindowPicture Create(SDL_Window* window)
    {
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        return SDL_GetWindowSurface(window) is null ? new RenderedPicture(window) : new CopiedPicture(window);
    }

    /// Seen beside the picture where that has another shape than the window.
    public Colour Around { get; set; } = Colour.Black;

    /// The picture has another size, or what the display had of it is lost.
    public virtual void Begin(int width, int height) { }

    /// The changed parts of the picture, or all of it, in this place of the window.
    public abstract void Show(SKPixmap picture, IReadOnlyList<SKRectI> changed, bool isWhole, SDL_Rect place);

    public abstract void Dispose();
}
