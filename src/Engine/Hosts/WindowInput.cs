/*
 * Translates SDL's input events into pointer and key messages for the stage. HandleEvent picks the
 * message by the event's type, and WindowArea converts positions from window coordinates to
 * surface pixels with the origin at the bottom left. The mouse is pointer 0 and fingers have ids
 * of their own, so both go through the same queue. The only state kept between events serves to
 * drop clicks that arrive twice, so button events must be passed in the order in which they
 * occurred.
 */
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Passes what pointers, fingers and keys do in the window to the stage.</summary>
internal sealed unsafe class WindowInput(Stage stage, SDL_Window* window, WindowArea area)
{
    private static readonly Dictionary<SDL_Keycode, Key> Keys = new()
    {
        [SDL_Keycode.SDLK_RETURN] = Key.Enter, [SDL_Keycode.SDLK_KP_ENTER] = Key.Enter,
        [SDL_Keycode.SDLK_ESCAPE] = Key.Escape, [SDL_Keycode.SDLK_BACKSPACE] = Key.Backspace,
        [SDL_Keycode.SDLK_TAB] = Key.Tab, [SDL_Keycode.SDLK_SPACE] = Key.Space, [SDL_Keycode.SDLK_DELETE] = Key.Delete,
        [SDL_Keycode.SDLK_LEFT] = Key.Left, [SDL_Keycode.SDLK_RIGHT] = Key.Right, [SDL_Keycode.SDLK_UP] = Key.Up,
        [SDL_Keycode.SDLK_DOWN] = Key.Down, [SDL_Keycode.SDLK_HOME] = Key.Home, [SDL_Keycode.SDLK_END] = Key.End,
        [SDL_Keycode.SDLK_PAGEUP] = Key.PageUp, [SDL_Keycode.SDLK_PAGEDOWN] = Key.PageDown,
        [SDL_Keycode.SDLK_F1] = Key.F1, [SDL_Keycode.SDLK_F2] = Key.F2, [SDL_Keycode.SDLK_F3] = Key.F3,
        [SDL_Keycode.SDLK_F4] = Key.F4, [SDL_Keycode.SDLK_F5] = Key.F5, [SDL_Keycode.SDLK_F12] = Key.F12,
        [SDL_Keycode.SDLK_A] = Key.A, [SDL_Keycode.SDLK_C] = Key.C, [SDL_Keycode.SDLK_V] = Key.V,
        [SDL_Keycode.SDLK_X] = Key.X, [SDL_Keycode.SDLK_Y] = Key.Y, [SDL_Keycode.SDLK_Z] = Key.Z,
    };

    /// <summary>If two clicks are reported within this time, they are the same one.</summary>
    private const ulong MaxDuplicateNanoseconds = 10_000_000;

    /// <summary>A position far from all that a page shows.</summary>
    private static readonly Vector2 Outside = new(-100_000, -100_000);

    /// <summary>
    /// When the last click that counted was released, in SDL's nanoseconds.
    /// </summary>
    private ulong _releasedAt;
    /// <summary>
    /// Whether the latest press was dropped, so that its release is dropped as well.
    /// </summary>
    private bool _isDuplicate;

    public void HandleEvent(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                stage.Pointers.Post(new(PointerPhase.Moved, area.ToSurface(e.motion.x, e.motion.y)));
                break;
            // Nothing stays highlighted when the mouse leaves the window so quickly that it isn't seen at the edge.
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE when !stage.Pointers.IsAnyDown:
                // This is skipped while a pointer is down, so that a drag past the window's edge
                // isn't torn away to this position.
                stage.Pointers.Post(new(PointerPhase.Moved, Outside));
                break;
            // IsDuplicate changes its state, so it stands last in the condition: it sees only the
            // left button, and each press or release once.
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP
                when e.button.Button == SDLButton.SDL_BUTTON_LEFT && !IsDuplicate(e.button):
                stage.Pointers.Post(new(
                    e.button.down ? PointerPhase.Pressed : PointerPhase.Released,
                    area.ToSurface(e.button.x, e.button.y))
                {
                    IsRepeated = e.button.clicks > 1,
                });
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                // With Shift, a wheel with one axis scrolls sideways. macOS reports it so itself.
                var isSideways = e.wheel.x == 0 && ToModifiers(SDL_GetModState()).HasFlag(KeyModifiers.Shift);
                // With Shift, one notch up (y = 1) becomes (-1, 0), and one notch down becomes (1,
                // 0). A wheel that reports an x of its own is passed on unchanged.
                stage.Pointers.Post(new(
                    PointerPhase.Scrolled, area.ToSurface(e.wheel.mouse_x, e.wheel.mouse_y), 0,
                    isSideways ? new(-e.wheel.y, 0) : new(e.wheel.x, e.wheel.y)));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                PostTouch(PointerPhase.Pressed, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                PostTouch(PointerPhase.Moved, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                PostTouch(PointerPhase.Released, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                PostTouch(PointerPhase.Cancelled, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                // A key that isn't in the table is still posted, with the default value of Key.
                // Typed characters arrive separately, as text input.
                stage.Keys.Post(new KeyPress(Keys.GetValueOrDefault(e.key.key), ToModifiers(e.key.mod), e.key.repeat));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                if (e.text.GetText() is { Length: > 0 } text)
                    stage.Keys.PostText(text);
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                // Unlike typed text, an empty composition is passed on, since it tells the stage
                // that there is nothing left to show.
                stage.Keys.PostComposition(e.edit.GetText() ?? "");
                break;
        }
    }

    /// <summary>Whether this is a duplicate of the click before. Some window managers hold clicks back for a moment,
    /// and quick ones then arrive twice.</summary>
    private bool IsDuplicate(in SDL_MouseButtonEvent button)
    {
        // Decided on the press and kept for its release. If a click was released at 500 ms, a
        // second press at 504 ms is a duplicate, while one at 580 ms is a real double click. A
        // press that SDL counts as a first click is never dropped, so the initial release time of
        // 0 does no harm.
        if (button.down)
            _isDuplicate = button.clicks > 1 && button.timestamp - _releasedAt < MaxDuplicateNanoseconds;
        else if (!_isDuplicate)
            _releasedAt = button.timestamp;
        return _isDuplicate;
    }

    /// <summary>
    /// SDL gives a finger's position as a fraction of the window, so it is multiplied by the size
    /// in window coordinates: 0.5 in a window 800 wide is 400. The size in pixels would be wrong
    /// here, since ToSurface applies the pixel density itself. The finger's 64-bit id is cut to its
    /// low 32 bits without an overflow check.
    /// </summary>
    private void PostTouch(PointerPhase phase, in SDL_TouchFingerEvent finger)
    {
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        // Fingers count from 1, since 0 is the mouse.
        var id = unchecked((int)(ulong)finger.fingerID) + 1;
        stage.Pointers.Post(new(phase, area.ToSurface(finger.x * width, finger.y * height), id));
    }

    /// <summary>
    /// Left and right keys count alike. The Command or Windows key counts as Control, so a shortcut
    /// such as copy works with Command on macOS without a case of its own.
    /// </summary>
    private static KeyModifiers ToModifiers(SDL_Keymod mod) =>
        ((mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0 ? KeyModifiers.Shift : 0) |
        ((mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0 ? KeyModifiers.Control : 0) |
        ((mod & SDL_Keymod.SDL_KMOD_ALT) != 0 ? KeyModifiers.Alt : 0);
}
