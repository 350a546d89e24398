using Tamsil.View;

namespace Tamsil.Injection;

/// <summary>A tab or option that has other colours while it is selected.</summary>
public class SelectionColorView<T> : DiValueMatchViewModelComponent<T>
{
    /// <summary>The colours of a tab in one of its two states.</summary>
    public readonly record struct ColorSet(Colour Foreground, Colour Background);

    public IReadOnlyList<Graphic> Background { get; set; } = [];

    public IReadOnlyList<Graphic> Foreground { get; set; } = [];

    /// <summary>The duration of a change of colours in seconds.</summary>
    public float TransitionDuration { get; set; } = 0.15f;

    public ColorSet Selected { get; set; }

    public ColorSet NotSelected { get; set; }

    public void SelectThisTab() => SetThisValue();

    protected override void OnValueEqual(bool isEqual)
    {
        base.OnValueEqual(isEqual);
        ApplyColor(isEqual ? Selected : NotSelected);
    }

    public void ApplyColor(ColorSet colors)
    {
        foreach (var graphic in Background)
            graphic.TweenColour(colors.Background, TransitionDuration);
        foreach (var graphic in Foreground)
            graphic.TweenColour(colors.Foreground, TransitionDuration);
    }
}
