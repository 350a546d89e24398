namespace Orvo.UI;

/// A view whose content is made for it each time that it is shown.
public interface IFacadeView
{
    /// What the view itself links to its content.
    LinkedBehaviour ConcreteTypeLinked { get; }

    Component? ConcreteTypeContent { get; }
}
