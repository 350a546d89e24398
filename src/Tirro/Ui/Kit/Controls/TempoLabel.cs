/*
 * Shows a number and its unit beside each other, aligned to the right of the given rect. Both
 * texts are empty until SetTempoLabel is called. Shake scales the whole object and leaves the
 * texts alone.
 */
namespace Tirro.UI;

/// <summary>Shows a tempo with its unit.</summary>
internal sealed class TempoLabel
{
    private const float NumberSize = 16;

    private readonly TextLabel _numberLabel = BuildLabel("Title 1", "text-primary");
    private readonly TextLabel _unitLabel = BuildLabel("Caption 1", "text-secondary");

    public TempoLabel(RectNode rect)
    {
        _numberLabel.Size = NumberSize;
        Object = new("Tempo")
        {
            rect, new HorizontalGroup { Alignment = new(1, 0.5f), Spacing = 4 },
            new SceneObject("Beats a minute") { _numberLabel }, new SceneObject("Unit") { _unitLabel },
        };
    }

    public SceneObject Object { get; }

    public void SetTempoLabel(int tempo, string unit)
    {
        _numberLabel.Text = $"{tempo}";
        _unitLabel.Text = unit;
    }

    /// <summary>Enlarges the label for a moment, to draw attention to it.</summary>
    public void Shake()
    {
        // A shake that is still running is stopped first. It may leave the scale between 1 and
        // 1.1, so the scale is reset before the next one starts from it.
        Stage.Running.Tweens.Kill(Object.Rect);
        Object.Rect.Scale = Vector2.One;
        // The first run enlarges to 1.1 and the second goes back to 1, so an even number of runs
        // ends at the normal size.
        Object.Rect.TweenScale(1.1f, 0.1f).Repeat(2, LoopKind.BackAndForth);
    }

    private static TextLabel BuildLabel(string style, string colour)
    {
        var label = Parts.Label("", style, colour, vertical: VerticalAlignment.Middle);
        label.Wrap = false;
        return label;
    }
}
