namespace Orvo.UI.Visual;

/// <summary>The same text in two styles, one above the other.</summary>
public sealed class Label : BasicUIComponent
{
    public required TextLabel Text0 { get; init; }

    public required TextLabel Text1 { get; init; }

    public string Text
    {
        get => Text0.Text;
        set => Text0.Text = Text1.Text = value;
    }
}
