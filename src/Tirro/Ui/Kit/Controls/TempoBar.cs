namespace Tirro.UI;

/// <summary>A line on which a finger chooses how fast music goes, with the beats a minute beside it.</summary>
internal sealed class TempoBar
{
    private const float LabelWidth = 114;
    private const float NumberSize = 16;

    private readonly TextLabel _number = Words("Title 1", "text-primary"), _unit = Words("Caption 1", "text-secondary");
    private readonly SceneObject _label;

    public TempoBar(Action moved)
    {
        var slider = Sliders.Build(1, _ => moved(), Place.Inside(34, 0, LabelWidth + 12, 0), "grey/700");
        Slider = slider.Require<Slider>();
        _number.Size = NumberSize;
        _label = new("Tempo")
        {
            Place.Right(0, LabelWidth, 24), new HorizontalGroup { Alignment = new(1, 0.5f), Spacing = 4 },
            new SceneObject("Beats a minute") { _number }, new SceneObject("Unit") { _unit },
        };
        Object = new("Tempo bar") { Parts.Icon("tempo", Place.Left(0, 22, 22), "text-secondary"), slider, _label };
    }

    public SceneObject Object { get; }

    public Slider Slider { get; }

    public void Show(int tempo, string unit) => (_number.Text, _unit.Text) = ($"{tempo}", unit);

    public void Shake()
    {
        Stage.Running.Tweens.Kill(_label.Rect);
        _label.Rect.Scale = Vector2.One;
        _label.Rect.TweenScale(1.1f, 0.1f).Repeat(2, LoopKind.BackAndForth);
    }

    private static TextLabel Words(string style, string colour)
    {
        var words = Parts.Label("", style, colour, vertical: VerticalAlignment.Middle);
        words.Wrap = false;
        return words;
    }
}
