namespace Tirro.UI;

/// <summary>A slider for the tempo, with the beats per minute beside it.</summary>
internal sealed class TempoBar
{
    /// <summary>The width for the beats per minute and the percentage.</summary>
    private const float LabelWidth = 114;

    public TempoBar(Action onChanged, float labelWidth = LabelWidth)
    {
        Label = new(Anchored.Right(0, labelWidth, 24));
        var slider = Sliders.Build(1, _ => onChanged(), Anchored.Inside(34, 0, labelWidth + 12, 0), "grey/700");
        Slider = slider.GetOrAdd<Slider>();
        Object = new("Tempo bar")
        {
            Parts.Icon("tempo", Anchored.Left(0, 22, 22), "text-secondary"), slider, Label.Object,
        };
    }

    public SceneObject Object { get; }

    public Slider Slider { get; }

    public TempoLabel Label { get; }
}
