namespace Engine;

/// Turns what the pointer does into calls on the objects below it.
public sealed class PointerInput
{
    private readonly Queue<PointerChange> _changes = new();

    /// The host hands in what the mouse or finger did since the last frame.
    public void Post(PointerChange change) => _changes.Enqueue(change);

    internal void Dispatch(Stage stage) => _changes.Clear();
}
