namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

public interface IPageTransitionController
{
    /// <summary>Resolves when nothing moves any more. An index of -1 stands for no page.</summary>
    Promise AnimateTransition(int oldIndex, int newIndex, bool animated);
}
