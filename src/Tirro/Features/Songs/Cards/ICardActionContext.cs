namespace Tirro.Browser;

/// <summary>A page that decides itself what comes of what its cards offer.</summary>
public interface ICardActionContext : IContentRenderingContext
{
    /// <param name="parameters">What is wanted of the card's thing, in the way of that kind of cards.</param>
    void TriggerAction(string cardId, object parameters);
}
