/*
 * Drains the window's event queue and passes each event to the stage, the input, the sound or the
 * window's placement. What changes the stage is posted to its events and runs when a frame
 * dispatches them, while the host's own fields change at once. Links are queued, both by dropped
 * files here and by OpenLink from other threads, and are shown once the queue of events is empty.
 */
using SDL;
using static SDL.SDL3;

namespace Engine;

// Passes the window's events to the stage.
public sealed unsafe partial class DesktopHost
{
    private void ReadEvents()
    {
        _placement.Update(Stage.Clock.UnscaledTime, _area.IsRotated);
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            HandleEvent(e);
            // Posted work and input are handled only in a frame, so each event asks for one.
            Stage.RequestFrame();
        }

        // Uses the field, since the Sound property would wait for devices that are still being
        // opened.
        _sound?.Update();
        // Emptying the queue also ends the wait of OpenLink on another thread.
        while (_pendingLinks.TryDequeue(out var pending))
            ShowLink(pending.Link, pending.ActivationToken);
    }

    private void HandleEvent(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
                Quit();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED:
                Stage.Events.Post(_ => Resize());
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                _isExposed = true;
                // On Wayland, being exposed again ends the pause that an occluded window began.
                if (IsOnWayland && _isMinimised)
                    SetMinimised(false);
                break;
            // Wayland doesn't report a minimised window, only one that can't be seen. Sway 1.10 reports neither.
            case SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED when IsOnWayland:
                SetMinimised(true);
                break;
            case SDL_EventType.SDL_EVENT_RENDER_DEVICE_RESET or SDL_EventType.SDL_EVENT_RENDER_TARGETS_RESET:
                Stage.Events.Post(_ => RedrawAll());
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_WINDOW_HIDDEN:
                SetMinimised(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_SHOWN:
                SetMinimised(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN or SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN:
                _placement.OnFullScreenChanged(e.Type == SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN);
                break;
            // macOS reports links as files that are dropped on the window. It starts no second instance for them.
            case SDL_EventType.SDL_EVENT_DROP_FILE when e.drop.GetData() is { } link && link.Contains("://"):
                // Read after this loop. OpenLink would wait for that, on this very thread.
                _pendingLinks.Enqueue((link, ""));
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when IsFullScreenKey(e.key):
                // A held key toggles once; its repeats are swallowed here and don't reach the
                // input.
                if (!e.key.repeat)
                    IsFullScreen = !IsFullScreen;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED or SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                var focused = e.Type == SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED;
                if (!focused)
                    _placement.Save(_area.IsRotated);
                Stage.Events.Post(stage => stage.NotifyFocus(focused));
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED or SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED
                or SDL_EventType.SDL_EVENT_AUDIO_DEVICE_FORMAT_CHANGED:
                _sound?.OnDeviceChanged(e.adevice);
                break;
            default:
                _input.HandleEvent(e);
                break;
        }
    }

    private static bool IsOnWayland => SDL_GetCurrentVideoDriver() == "wayland";

    /// <summary>
    /// The mask covers both Alt keys, so either one with Return matches. Return alone goes on to
    /// the input.
    /// </summary>
    private static bool IsFullScreenKey(in SDL_KeyboardEvent key) => key.key is SDL_Keycode.SDLK_F11
        || (key.key is SDL_Keycode.SDLK_RETURN && (key.mod & SDL_Keymod.SDL_KMOD_ALT) != 0);

    private void SetMinimised(bool isMinimised)
    {
        // Set first, because UpdateScreenSaver reads it. The stage hears of the pause later, in a
        // frame, and ignores a repeated state: minimised and then hidden pauses once.
        _isMinimised = isMinimised;
        UpdateScreenSaver();
        Stage.Events.Post(stage => stage.NotifyPause(isMinimised));
    }
}
