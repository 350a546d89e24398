/*
 * Pushes exposed events through SDL and counts the frames a WindowDrag runs for them: one for each
 * event whose data1 is 1, none for 0, and none after it is disposed.
 */
using SDL;
using static SDL.SDL3;

namespace Engine.Tests;

public sealed class WindowDragTests
{
    /// <summary>On Windows and macOS the main loop waits until the user lets go of the window.</summary>
    [Fact]
    public void RunsAFrameForEachPictureThatADraggedWindowNeeds()
    {
        var frames = 0;
        using (WindowDrag drag = new(() => frames++))
        {
            PushExposed(isDragged: true);
            PushExposed(isDragged: true);
            Assert.Equal(2, frames);
            PushExposed(isDragged: false);
            Assert.Equal(2, frames);
        }

        PushExposed(isDragged: true);
        Assert.Equal(2, frames);
    }

    private static unsafe void PushExposed(bool isDragged)
    {
        SDL_Event exposed = new()
        {
            window = new() { type = SDL_EventType.SDL_EVENT_WINDOW_EXPOSED, data1 = isDragged ? 1 : 0 },
        };
        // Nothing here polls the queue, so the counts hold only if the frame runs within this
        // push.
        SDL_PushEvent(&exposed);
    }
}
