namespace Tirro.Browser;

/// <summary>Lets its object be dragged, and moved up and down with the keys.</summary>
public sealed class DragHandle : Control, IDragBegin, IDrag, IDragEnd
{
    public SceneEvent Begun { get; init; } = [];

    /// <summary>With the way since the press.</summary>
    public SceneEvent<Vector2> Dragged { get; init; } = [];

    public SceneEvent Ended { get; init; } = [];

    /// <summary>1 for down, -1 for up.</summary>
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
