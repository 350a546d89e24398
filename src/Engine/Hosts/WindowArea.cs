using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>How large a window is, and which part of it shows the surface.</summary>
internal sealed unsafe class WindowArea(SDL_Window* window)
{
    private readonly WindowOrientation _turn = new();
    private SurfaceShape _shape;
    private SDL_Rect _shown;

    /// <summary>In the window's pixels.</summary>
    public SDL_Rect Shown => _shown;

    public void Measure(out (int Width, int Height) pixels, out float density)
    {
        int width, height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        density = Math.Max(0.5f, SDL_GetWindowDisplayScale(window));
        pixels = _shape.Fit(Math.Max(1, width), Math.Max(1, height));
        _shown = new()
        {
            x = (width - pixels.Width) / 2, y = (height - pixels.Height) / 2, w = pixels.Width, h = pixels.Height,
        };
    }

    /// <summary>A screen may have a notch or round corners.</summary>
    public Padding MeasureCovered()
    {
        SDL_Rect safe;
        if (!SDL_GetWindowSafeArea(window, &safe))
            return default;
        var pixels = SDL_GetWindowPixelDensity(window);
        return new(
            Math.Max(0, safe.x * pixels - _shown.x), Math.Max(0, safe.y * pixels - _shown.y),
            Math.Max(0, _shown.x + _shown.w - (safe.x + safe.w) * pixels),
            Math.Max(0, _shown.y + _shown.h - (safe.y + safe.h) * pixels));
    }

    /// <summary>It has another shape than the user gave it.</summary>
    public bool IsTurned => _turn.IsTurned;

    /// <summary>Asks the window for another shape. False if it is wanted already.</summary>
    public bool Turn(SurfaceShape shape)
    {
        if (_shape == shape)
            return false;
        _shape = shape;
        if (WindowPlacement.IsGiven(window))
        {
            _turn.Forget();
            return true;
        }

        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        SDL_Rect area;
        var isKnown = SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(window), &area);
        var wanted = _turn.SizeFor(shape, width, height, isKnown ? (area.w, area.h) : (int.MaxValue, int.MaxValue));
        if (wanted == (width, height))
            return true;
        int x, y;
        SDL_GetWindowPosition(window, &x, &y);
        SDL_SetWindowSize(window, wanted.Width, wanted.Height);
        // About its middle, as far as the screen has room.
        if (isKnown)
            SDL_SetWindowPosition(
                window,
                Math.Clamp(x + (width - wanted.Width) / 2, area.x, area.x + area.w - wanted.Width),
                Math.Clamp(y + (height - wanted.Height) / 2, area.y, area.y + area.h - wanted.Height));
        return true;
    }

    /// <summary>From the window's coordinates to surface pixels with the origin at the bottom left.</summary>
    public Vector2 Place(float x, float y)
    {
        var pixels = SDL_GetWindowPixelDensity(window);
        return new(x * pixels - _shown.x, _shown.h - (y * pixels - _shown.y));
    }

    /// <summary>Where this rectangle is in the window's coordinates.</summary>
    public SDL_Rect PlaceOf(RectNode near)
    {
        var corners = near.WorldCorners();
        var pixels = SDL_GetWindowPixelDensity(window);
        return new()
        {
            x = (int)((corners[1].X + _shown.x) / pixels), y = (int)((_shown.h - corners[1].Y + _shown.y) / pixels),
            w = (int)((corners[3].X - corners[1].X) / pixels), h = (int)((corners[1].Y - corners[3].Y) / pixels),
        };
    }
}
