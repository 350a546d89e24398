using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Shows pictures by copying the changed parts into the window's own memory.</summary>
internal sealed unsafe class SurfacePresenter(SDL_Window* window) : WindowPresenter
{
    private SDL_Surface* _lastSurface;

    public override void Show(SKPixmap picture, IReadOnlyList<SKRectI> changed, bool isWhole, SDL_Rect area)
    {
        // After each change of the window's size, this is another surface, and empty.
        var target = SDL_GetWindowSurface(window);
        if (target is null)
            return;
        isWhole |= target != _lastSurface;
        _lastSurface = target;
        // SDL takes a window with 30 bits per pixel for one with a high dynamic range, and would dim all colours.
        SDL_SetSurfaceColorspace(target, SDL_Colorspace.SDL_COLORSPACE_SRGB);
        // Without an alpha channel, SDL copies whole rows and blends no pixels.
        var source = SDL_CreateSurfaceFrom(
            picture.Width, picture.Height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888, picture.GetPixels(),
            picture.RowBytes);
        if (isWhole)
        {
            if (area.w < target->w || area.h < target->h)
            {
                var colour = SDL_MapSurfaceRGB(
                    target, ToByte(LetterboxColour.R), ToByte(LetterboxColour.G), ToByte(LetterboxColour.B));
                SDL_FillSurfaceRect(target, null, colour);
            }

            SDL_BlitSurface(source, null, target, &area);
            SDL_UpdateWindowSurface(window);
        }
        else
        {
            var parts = stackalloc SDL_Rect[changed.Count];
            for (var i = 0; i < changed.Count; i++)
            {
                SDL_Rect part = new()
                {
                    x = changed[i].Left, y = changed[i].Top, w = changed[i].Width, h = changed[i].Height,
                };
                parts[i] = part with { x = part.x + area.x, y = part.y + area.y };
                SDL_BlitSurface(source, &part, target, &parts[i]);
            }

            SDL_UpdateWindowSurfaceRects(window, parts, changed.Count);
        }

        SDL_DestroySurface(source);
    }

    public override void Dispose() => SDL_DestroyWindowSurface(window);

    private static byte ToByte(float value) => (byte)MathF.Round(Math.Clamp(value, 0, 1) * 255);
}
