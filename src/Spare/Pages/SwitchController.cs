namespace Tirro.Shell;

using Promise = Orvo.Core.Promise;

/// <summary>Pages that take one another's place at once, as tabs do.</summary>
public sealed class SwitchController : MultiPageController
{
    public override Promise AnimateTransition(int oldIndex, int newIndex, bool animated) => Promise.Resolved();
}
