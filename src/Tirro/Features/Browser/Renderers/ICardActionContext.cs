namespace Tirro.Browser;

/// A page that does what its cards ask for.
public interface ICardActionContext : IContentRenderingContext
{
    void TriggerAction(string? cardId, object? parameters);
}
