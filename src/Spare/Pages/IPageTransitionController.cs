namespace Spare;

/// <summary>Animates pages that replace one another.</summary>
public interface IPageTransitionController
{
    /// <summary>Animates the change between two pages. Resolves at its end. An index of -1 means no page.</summary>
    Promise AnimateTransition(int oldIndex, int newIndex, bool animated);
}
