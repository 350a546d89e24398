namespace Tirro.Shell;

/// <summary>Shows all of a text that was cut off, and cuts it off again.</summary>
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
