namespace Tirro.Songs;

/// <summary>Raises events when its object is dragged, or moved up and down with the arrow keys.</summary>
public sealed class DragHandle : Control, IDragBegin, IDrag, IDragEnd
{
    public SceneEvent Begun { get; init; } = [];

    /// <summary>Raised with the distance from where the pointer was pressed.</summary>
    public SceneEvent<Vector2> Dragged { get; init; } = [];

    public SceneEvent Ended { get; init; } = [];

    /// <summary>Raised by the arrow keys, with 1 for down and -1 for up.</summary>
    public SceneEvent<int> Stepped { get; init; } = [];

    public void DragBegin(PointerEvent pointer) => Begun.Raise();

    public void Drag(PointerEvent pointer) => Dragged.Raise(pointer.Position - pointer.PressPosition);

    public void DragEnd(PointerEvent pointer) => Ended.Raise();

    public override bool KeyPressed(KeyPress key)
    {
        if (key is not { Key: Key.Up or Key.Down, Modifiers: KeyModifiers.None })
            return false;
        Stepped.Raise(key.Key == Key.Down ? 1 : -1);
        return true;
    }
}
