/*
 * Runs a real desktop host on SDL's dummy drivers, which need no screen or sound device, and
 * checks when the screen saver may start. A request to stay awake is suspended while the window is
 * minimized and holds again once it is restored.
 */
using SDL;
using static SDL.SDL3;

namespace Engine.Tests;

public sealed class DesktopHostTests
{
    [Fact]
    public void TheScreenSleepsUnlessAPageKeepsItAwake()
    {
        // SDL reads the hints when it is initialised, so they have to be set before the host is
        // created.
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "dummy");
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        var folder = Directory.CreateTempSubdirectory("desktop-");
        using (DesktopHost host = new(new("Test") { Folders = Folders.CreateBelow(folder.FullName) }))
        {
            Assert.True(SDL_ScreenSaverEnabled());
            host.KeepAwake(true);
            Assert.False(SDL_ScreenSaverEnabled());
            PauseBy(host, SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED);
            Assert.True(SDL_ScreenSaverEnabled());
            PauseBy(host, SDL_EventType.SDL_EVENT_WINDOW_RESTORED);
            Assert.False(SDL_ScreenSaverEnabled());
            host.KeepAwake(false);
            Assert.True(SDL_ScreenSaverEnabled());
        }

        folder.Delete(recursive: true);
    }

    /// <summary>Posts an event that pauses or resumes the stage, and runs frames until it has.</summary>
    private static unsafe void PauseBy(DesktopHost host, SDL_EventType type)
    {
        TaskCompletionSource changed = new();
        // The handler stays attached and is called again by the next change, which TrySetResult
        // allows and SetResult would not.
        host.Stage.PauseChanged += _ => changed.TrySetResult();
        SDL_Event e = new() { type = (uint)type };
        SDL_PushEvent(&e);
        host.RunUntil(changed.Task);
    }
}
