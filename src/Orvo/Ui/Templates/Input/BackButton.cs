/*
 * Turns input into events that other components can listen to. BackButton forwards the stage's
 * back key from its enable step until its disable step, while DragHandle passes each pointer
 * callback, with the same PointerEvent, to the matching event. Neither keeps any state about the
 * input.
 */
namespace Orvo.UI.Visual;

/// <summary>Raises an event when the back key, such as Escape, is pressed.</summary>
public sealed class BackButton : BasicBehaviour
{
    public SceneEvent OnBackButton { get; init; } = new();

    protected override bool IsSingle => true;

    protected override void EnableStep() => Stage.Running.Keys.BackPressed.AddListener(OnBackButton.Raise);

    /// <summary>
    /// Matches the listener added in EnableStep, because both delegates name the same method on the
    /// same object: OnBackButton can't be replaced after creation.
    /// </summary>
    protected override void DisableStep() => Stage.Running.Keys.BackPressed.RemoveListener(OnBackButton.Raise);
}

public class EngineEventWithPointerEvent : SceneEvent<PointerEvent>;

/// <summary>Raises events when the pointer presses or drags its object.</summary>
public sealed class DragHandle : Component, IDragBegin, IDrag, IDragEnd, IPointerDown, IPointerUp
{
    public EngineEventWithPointerEvent OnBeginDrag { get; } = new();
    public EngineEventWithPointerEvent OnDrag { get; } = new();
    public EngineEventWithPointerEvent OnEndDrag { get; } = new();
    public EngineEventWithPointerEvent OnPointerDown { get; } = new();
    public EngineEventWithPointerEvent OnPointerUp { get; } = new();

    public void DragBegin(PointerEvent pointer) => OnBeginDrag.Raise(pointer);

    public void Drag(PointerEvent pointer) => OnDrag.Raise(pointer);

    public void DragEnd(PointerEvent pointer) => OnEndDrag.Raise(pointer);

    public void PointerDown(PointerEvent pointer) => OnPointerDown.Raise(pointer);

    public void PointerUp(PointerEvent pointer) => OnPointerUp.Raise(pointer);
}
