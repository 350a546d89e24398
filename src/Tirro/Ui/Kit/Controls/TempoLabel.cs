namespace Tirro.UI;

/// <summary>Shows a tempo with its unit.</summary>
internal sealed class TempoLabel
{
    private const float NumberSize = 16;

    private readonly TextLabel _number = BuildLabel("Title 1", "text-primary");
    private readonly TextLabel _unit = BuildLabel("Caption 1", "text-secondary");

    public TempoLabel(RectNode rect)
    {
        _number.Size = NumberSize;
        Object = new("Tempo")
        {
            rect, new HorizontalGroup { Alignment = new(1, 0.5f), Spacing = 4 },
            new SceneObject("Beats a minute") { _number }, new SceneObject("Unit") { _unit },
        };
    }

    public SceneObject Object { get; }

    public void SetTempoLabel(int tempo, string unit)
    {
        _number.Text = $"{tempo}";
        _unit.Text = unit;
    }

    /// <summary>Enlarges the label for a moment, to draw attention to it.</summary>
    public void Shake()
    {
        Stage.Running.Tweens.Kill(Object.Rect);
        Object.Rect.Scale = Vector2.One;
        Object.Rect.TweenScale(1.1f, 0.1f).Repeat(2, LoopKind.BackAndForth);
    }

    private static TextLabel BuildLabel(string style, string colour)
    {
        var label = Parts.Label("", style, colour, vertical: VerticalAlignment.Middle);
        label.Wrap = false;
        return label;
    }
}
