namespace Tirro.UI;

/// <summary>What is shown above a string that no finger holds down.</summary>
public enum StringMarkState
{
    Hidden,
    Open,
    Muted,
}

/// <summary>The mark above a string: open, muted, or a text.</summary>
public sealed class StringMark : Component
{
    private static readonly Colour TransparentColor = Colour.White.WithAlpha(0);

    public required Graphic Free { get; init; }

    public required Graphic Muted { get; init; }

    public required TextLabel Text { get; init; }

    public Colour FreeColor { get; set; }

    public Colour MutedColor { get; set; }

    public void SetState(StringMarkState state)
    {
        Free.Colour = state == StringMarkState.Open ? FreeColor : TransparentColor;
        Muted.Colour = state == StringMarkState.Muted ? MutedColor : TransparentColor;
        Text.Text = "";
    }

    public void SetLabel(string? label)
    {
        SetState(StringMarkState.Hidden);
        Text.Text = label ?? "";
    }
}
