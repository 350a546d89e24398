namespace Tirro.UI;

/// <summary>A text styler that can keep the text's line height.</summary>
public sealed class TirroTextStyler : TextStyler
{
    /// <summary>Whether the style also sets the line height.</summary>
    public bool ControlLineSpacing { get; set; } = true;

    protected override void Apply(TextStyle value) => base.Apply(
        !ControlLineSpacing && Object.Get<TextLabel>() is { } label
            ? value with { LineHeight = label.Style.LineHeight } : value);
}
