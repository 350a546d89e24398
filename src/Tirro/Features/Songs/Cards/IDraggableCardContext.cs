using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>A page whose cards can be reordered.</summary>
public interface IDraggableCardContext : IContentRenderingContext
{
    /// <summary>The parent of the card that is dragged, above the list.</summary>
    SceneObject DragOverlay { get; }

    /// <summary>Called in each frame while a song is dragged.</summary>
    /// <param name="id">The id of the song.</param>
    /// <param name="position">The middle of the dragged card, in surface coordinates.</param>
    void DragSongCard(string id, Vector2 position);

    /// <summary>Moves a card down by some steps, or up if they are negative.</summary>
    void MoveCard(string id, int steps);
}
