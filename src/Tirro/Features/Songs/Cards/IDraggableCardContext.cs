namespace Tirro.Browser;

/// A page whose cards can be put in another order.
public interface IDraggableCardContext : IContentRenderingContext
{
    /// Above the list, for the card that follows the pointer.
    SceneObject DragOverlay { get; }

    /// Heard in each frame while the card is held there, in the coordinates of the surface.
    void DragCard(string id, Vector2 place);

    /// So many places down, by keys.
    void MoveCard(string id, int steps);
}
