namespace Tirro.UI;

/// <summary>Can leave the distance of lines as the text has it.</summary>
public sealed class TirroTextStyler : TextStyler
{
    public bool ControlLineSpacing { get; set; } = true;

    protected override void Apply(TextStyle value) => base.Apply(
        !ControlLineSpacing && Object.Get<TextLabel>() is { } label
            ? value with { LineHeight = label.Style.LineHeight } : value);
}
