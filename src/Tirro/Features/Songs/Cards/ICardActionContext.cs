namespace Tirro.Browser;

/// <summary>A page that handles the actions of its cards.</summary>
public interface ICardActionContext : IContentRenderingContext
{
    /// <summary>Handles an action of a card.</summary>
    /// <param name="cardId">The id of the card's item.</param>
    /// <param name="parameters">The action, which depends on the kind of card.</param>
    void TriggerAction(string cardId, object parameters);
}
