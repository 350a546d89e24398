using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Shows finished pictures in the window.</summary>
internal abstract unsafe class WindowPresenter : IDisposable
{
    /// <summary>Chooses how pictures reach the window. They are copied into its own memory, since the processor draws
    /// them anyway. If it has none, a renderer takes them.</summary>
    public static WindowPresenter Create(SDL_Window* window)
    {
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        return SDL_GetWindowSurface(window) is null ? new TexturePresenter(window) : new SurfacePresenter(window);
    }

    /// <summary>The colour beside a picture that doesn't fill the window.</summary>
    public Colour LetterboxColour { get; set; } = Colour.Black;

    /// <summary>Prepares for a picture of another size, or after the display has lost the picture.</summary>
    public virtual void Reset(int width, int height) { }

    /// <summary>Shows the changed parts of the picture, or all of it, in this area of the window.</summary>
    public abstract void Show(SKPixmap picture, IReadOnlyList<SKRectI> changed, bool isWhole, SDL_Rect area);

    public abstract void Dispose();
}
