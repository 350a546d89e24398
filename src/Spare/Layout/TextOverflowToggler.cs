/*
 * Switches a label between ellipsis and visible overflow, then raises the event for the mode just
 * set; any mode but ellipsis becomes ellipsis.
 */
namespace Spare;

/// <summary>Expands and collapses a text that is cut off.</summary>
public sealed class TextOverflowToggler : Component
{
    public required TextLabel Text { get; init; }

    public SceneEvent OnSetOverflow { get; } = [];

    public SceneEvent OnSetEllipsis { get; } = [];

    public void Toggle()
    {
        var isCut = Text.OverflowMode == TextOverflow.Ellipsis;
        Text.OverflowMode = isCut ? TextOverflow.Visible : TextOverflow.Ellipsis;
        (isCut ? OnSetOverflow : OnSetEllipsis).Raise();
    }
}
