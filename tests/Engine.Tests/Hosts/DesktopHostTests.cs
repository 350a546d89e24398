using static SDL.SDL3;

namespace Engine.Tests;

public sealed class DesktopHostTests
{
    [Fact]
    public void TheScreenSleepsUnlessAPageKeepsItAwake()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "dummy");
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        var folder = Directory.CreateTempSubdirectory("desktop-");
        using (DesktopHost host = new(new("Test") { Folders = Folders.CreateBelow(folder.FullName) }))
        {
            Assert.True(SDL_ScreenSaverEnabled());
            host.KeepAwake(true);
            Assert.False(SDL_ScreenSaverEnabled());
            host.KeepAwake(false);
            Assert.True(SDL_ScreenSaverEnabled());
        }

        folder.Delete(recursive: true);
    }
}
