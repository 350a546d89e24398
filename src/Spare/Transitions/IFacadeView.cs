namespace Orvo.UI;

/// <summary>A view whose content is made for it each time that it is shown.</summary>
public interface IFacadeView
{
    /// <summary>What the view itself links to its content.</summary>
    LinkedBehaviour ConcreteTypeLinked { get; }

    Component? ConcreteTypeContent { get; }
}
