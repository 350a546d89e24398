using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>How large a window is, and which part of it shows the surface.</summary>
internal sealed unsafe class WindowArea(SDL_Window* window)
{
    private readonly WindowTurn _turn = new();
    private SurfaceShape _shape;
    private SDL_Rect _shown;

    /// <summary>In the window's pixels.</summary>
    public SDL_Rect Shown => _shown;

    /// <summary>The largest of this shape that fits the screen, and no larger than the device that it stands
    /// for.</summary>
    public static (int Width, int Height) FirstSize(Vector2 wanted)
    {
        const float titleBar = 36;
        var display = SDL_GetPrimaryDisplay();
        var scale = Math.Max(1, SDL_GetDisplayContentScale(display));
        SDL_Rect area;
        if (SDL_GetDisplayUsableBounds(display, &area) && area.h > 2 * titleBar * scale)
            scale = Math.Min(scale, Math.Min(area.w / wanted.X, (area.h - titleBar * scale) / wanted.Y));
        return ((int)(wanted.X * scale), (int)(wanted.Y * scale));
    }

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

    /// <summary>Asks the window for another shape. False if it is wanted already.</summary>
    public bool Turn(SurfaceShape shape)
    {
        if (_shape == shape)
            return false;
        _shape = shape;
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        var wanted = _turn.SizeFor(shape, width, height);
        if (wanted != (width, height))
            SizeWindow(width, height, wanted.Width, wanted.Height);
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

    /// <summary>About its middle, as far as the screen has room.</summary>
    private void SizeWindow(int width, int height, int toWidth, int toHeight)
    {
        int x, y;
        SDL_Rect area;
        SDL_GetWindowPosition(window, &x, &y);
        if (!SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(window), &area))
        {
            SDL_SetWindowSize(window, toWidth, toHeight);
            return;
        }

        var scale = Math.Min(1, Math.Min((float)area.w / toWidth, (float)area.h / toHeight));
        (toWidth, toHeight) = ((int)(toWidth * scale), (int)(toHeight * scale));
        SDL_SetWindowSize(window, toWidth, toHeight);
        SDL_SetWindowPosition(
            window,
            Math.Clamp(x + (width - toWidth) / 2, area.x, area.x + area.w - toWidth),
            Math.Clamp(y + (height - toHeight) / 2, area.y, area.y + area.h - toHeight));
    }
}
