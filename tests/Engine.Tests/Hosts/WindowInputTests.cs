using SDL;

namespace Engine.Tests;

public sealed unsafe class WindowInputTests : StageTest
{
    private sealed class HoverRecorder(List<string> events) : Component, IPointerEnter, IPointerExit
    {
        public void PointerEnter(PointerEvent pointer) => events.Add("enter");

        public void PointerExit(PointerEvent pointer) => events.Add("exit");
    }

    /// <summary>On Wayland, the last movement that is reported lies inside the window.</summary>
    [Fact]
    public void NothingStaysHoveredWhenTheMouseLeavesTheWindow()
    {
        List<string> events = [];
        Show(new SceneObject("Button") { At(0, 0, 100, 100), new Touchable(), new HoverRecorder(events) });
        WindowInput input = new(Host.Stage, null, new(null));
        SDL_Event leave = new() { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE };
        Host.Press(FromTopLeft(1, 50));
        input.HandleEvent(leave);
        Host.Step();
        Assert.Equal(["enter"], events);
        Host.Release(FromTopLeft(1, 50));
        input.HandleEvent(leave);
        Host.Step();
        Assert.Equal(["enter", "exit"], events);
    }
}
