using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>A page that handles the actions of its cards.</summary>
public interface ICardActionContext : IContentRenderingContext
{
    /// <summary>Handles an action of a card.</summary>
    /// <param name="cardId">The id of the card's item.</param>
    /// <param name="parameters">The action, such as a <see cref="SongCardActions"/> or a <see
    /// cref="PlaylistAction"/>.</param>
    void TriggerAction(string cardId, object parameters);
}
