namespace Tirro.Browser;

/// <summary>A page whose cards can be reordered.</summary>
public interface IDraggableCardContext : IContentRenderingContext
{
    /// <summary>The parent of the card that is dragged, above the list.</summary>
    SceneObject DragOverlay { get; }

    /// <summary>Called in each frame of a drag, with the position in surface coordinates.</summary>
    void DragSongCard(string id, Vector2 position);

    /// <summary>Moves a card down by some steps, or up if they are negative.</summary>
    void MoveCard(string id, int steps);
}
