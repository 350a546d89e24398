namespace Orvo.UI;

/// <summary>A view whose content is created each time that it is shown.</summary>
public interface IFacadeView
{
    /// <summary>The component that the view links to its content.</summary>
    LinkedBehaviour ConcreteTypeLinked { get; }

    /// <summary>The content, or null while there is none.</summary>
    Component? ConcreteTypeContent { get; }
}
