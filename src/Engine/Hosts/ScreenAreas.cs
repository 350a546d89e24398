using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The parts of the screens that windows can cover, without panels and docks.</summary>
internal static unsafe class ScreenAreas
{
    /// <summary>Returns the area of a screen, or null if the system doesn't report it.</summary>
    public static SDL_Rect? Find(SDL_DisplayID display)
    {
        SDL_Rect bounds, area;
        if (!SDL_GetDisplayBounds(display, &bounds))
            return null;
        if (!SDL_GetDisplayUsableBounds(display, &area))
            return bounds;
        return CorrectUnits(area, bounds, SDL_GetDisplayContentScale(display));
    }

    public static List<SDL_Rect> FindAll()
    {
        List<SDL_Rect> areas = [];
        using var displays = SDL_GetDisplays();
        for (var i = 0; i < displays?.Count; i++)
        {
            if (Find(displays[i]) is { } area)
                areas.Add(area);
        }

        return areas;
    }

    /// <summary>Converts an area to pixels if it is in logical units. KDE reports it so to X11 programs on Wayland, and
    /// windows would open at half their size where the scale is 2.</summary>
    /// <param name="bounds">The whole screen, in pixels.</param>
    public static SDL_Rect CorrectUnits(SDL_Rect area, SDL_Rect bounds, float scale)
    {
        // No panel is that high. On a second screen, the wrong area may even lie outside.
        if (scale <= 1 || area.h > bounds.h / scale + 1)
            return area;
        SDL_Rect pixels = new()
        {
            x = (int)(area.x * scale), y = (int)(area.y * scale), w = (int)(area.w * scale), h = (int)(area.h * scale),
        };
        SDL_Rect visible;
        return SDL_GetRectIntersection(&pixels, &bounds, &visible) ? visible : bounds;
    }
}
