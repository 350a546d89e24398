namespace Tirro.Browser;

/// A page that decides itself what comes of what its cards offer.
public interface ICardActionContext : IContentRenderingContext
{
    /// <param name="parameters">What is wanted of the card's thing, in the way of that kind of cards.</param>
    void TriggerAction(string cardId, object parameters);
}
