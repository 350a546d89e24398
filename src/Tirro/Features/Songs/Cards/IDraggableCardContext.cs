namespace Tirro.Browser;

/// <summary>A page whose cards can be put in another order.</summary>
public interface IDraggableCardContext : IContentRenderingContext
{
    /// <summary>Above the list, for the card that follows the pointer.</summary>
    SceneObject DragOverlay { get; }

    /// <summary>Heard in each frame while the card is held there, in the coordinates of the surface.</summary>
    void DragSongCard(string id, Vector2 place);

    /// <summary>So many places down, by keys.</summary>
    void MoveCard(string id, int steps);
}
