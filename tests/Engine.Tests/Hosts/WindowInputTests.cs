/*
 * Feeds SDL events straight into a WindowInput that has no window and checks what components on
 * the stage receive. HandleEvent takes in the event, and Host.Step then delivers the outcome to
 * the recorders.
 */
using SDL;

namespace Engine.Tests;

public sealed unsafe class WindowInputTests : StageTest
{
    private sealed class HoverRecorder(List<string> events) : Component, IPointerEnter, IPointerExit
    {
        public void PointerEnter(PointerEvent pointer) => events.Add("enter");

        public void PointerExit(PointerEvent pointer) => events.Add("exit");
    }

    private sealed class WheelRecorder(List<Vector2> turns) : Component, IPointerWheel
    {
        public void PointerWheel(PointerEvent pointer) => turns.Add(pointer.Wheel);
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
        // The button is still held, so leaving must not end the hover; the same event after the
        // release does.
        input.HandleEvent(leave);
        Host.Step();
        Assert.Equal(["enter"], events);
        Host.Release(FromTopLeft(1, 50));
        input.HandleEvent(leave);
        Host.Step();
        Assert.Equal(["enter", "exit"], events);
    }

    [Fact]
    public void TheWheelScrollsSidewaysWithShift()
    {
        List<Vector2> turns = [];
        // Without a window, all positions are in the corner.
        Show(new SceneObject("Row")
        {
            new RectNode { Anchor = Vector2.Zero, SizeDelta = new(100) }, new Touchable(), new WheelRecorder(turns),
        });
        WindowInput input = new(Host.Stage, null, new(null));
        SDL_Event wheel = new() { type = (uint)SDL_EventType.SDL_EVENT_MOUSE_WHEEL };
        wheel.wheel.y = -1;
        input.HandleEvent(wheel);
        // The modifier state is global to SDL, so it is reset below for later tests. That happens
        // before Step, so HandleEvent itself has to read it.
        SDL3.SDL_SetModState(SDL_Keymod.SDL_KMOD_LSHIFT);
        input.HandleEvent(wheel);
        SDL3.SDL_SetModState(SDL_Keymod.SDL_KMOD_NONE);
        Host.Step();
        // With shift, the vertical turn becomes a horizontal one of opposite sign: y = -1 gives
        // (1, 0).
        Assert.Equal([new(0, -1), new(1, 0)], turns);
    }
}
