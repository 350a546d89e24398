namespace Orvo.UI;

/// <summary>Gives the object's text the font, size and spacing of the theme's text style that the style key names. The
/// alignment stays.</summary>
public class TextStyler : Styler<TextStyle>
{
    public static TextStyle GetTextParams(string key) => Theme.Text(key);

    protected override TextStyle Find(string key) => GetTextParams(key);

    protected override void Apply(TextStyle value)
    {
        if (Object.Get<TextLabel>() is { } label)
            label.Style = value with { Align = label.Style.Align };
    }
}
