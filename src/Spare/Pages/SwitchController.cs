namespace Spare;

/// <summary>Pages that replace one another without an animation, like tabs.</summary>
public sealed class SwitchController : MultiPageController
{
    public override Promise AnimateTransition(int oldIndex, int newIndex, bool animated) => Promise.Resolved();
}
