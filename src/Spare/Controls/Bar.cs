using System.Globalization;

namespace Orvo.UI.Visual;

/// <summary>A vertical bar with a percentage.</summary>
public sealed class Bar : BasicUIComponent, ISizeListener
{
    private const float AnimationSeconds = 2;
    private const float DelaySeconds = 1;

    private int _displayValue;
    private float _percentage;
    private bool _highlighted;

    public required TextLabel Label { get; set; }

    /// <summary>The area of the whole bar.</summary>
    public required RectNode BarGraphicWrap { get; set; }

    public required Graphic BarGraphic { get; set; }

    public Colour ColorBasic { get; set; }

    public Colour ColorHighlight { get; set; }

    /// <summary>The percentage, which is also the label's text.</summary>
    public int DisplayValue
    {
        get => _displayValue;
        set
        {
            _displayValue = value;
            Label.Text = value.ToString(CultureInfo.InvariantCulture);
            GraphicSize = value;
        }
    }

    /// <summary>Set in percent, but read as a height. An empty bar is as high as it is wide.</summary>
    public float GraphicSize
    {
        get => BarGraphic.Rect.Height;
        set
        {
            _percentage = value;
            var width = BarGraphicWrap.Width;
            var height = BarGraphicWrap.Height;
            BarGraphic.Rect.Height = width + (height - width) * 0.01f * value;
        }
    }

    public bool Highlighted
    {
        get => _highlighted;
        set
        {
            _highlighted = value;
            BarGraphic.Colour = value ? ColorHighlight : ColorBasic;
        }
    }

    /// <summary>Animates the bar's height between two percentages, but not its label.</summary>
    public void Animate(float from, float target)
    {
        Stage.Running.Tweens.Kill(this);
        GraphicSize = from;
        this.TweenFloat(() => _percentage, size => GraphicSize = size, target, AnimationSeconds)
            .After(DelaySeconds).Ease(Ease.InOutQuad);
    }

    public void AnimateFromZero() => Animate(0, _displayValue);

    void ISizeListener.SizeChanged() => GraphicSize = _percentage;
}

/// <summary>The percentage of a bar, and how it is shown.</summary>
public interface IBarChartValue
{
    int Value { get; set; }

    bool Highlighted { get; set; }

    bool Animated { get; set; }
}

/// <summary>Shows a row of bars, one for each value.</summary>
public sealed class BarChart : BasicUIComponent
{
    private readonly List<Bar> _bars = [];

    public required Template<Bar> BarTemplate { get; set; }

    public void DisplayValues(IReadOnlyList<IBarChartValue> values)
    {
        foreach (var bar in _bars)
            bar.Object.Destroy();
        _bars.Clear();
        for (var i = 0; i < values.Count; i++)
        {
            var bar = BarTemplate.Make(Object);
            bar.Object.Name = $"Bar{i}";
            bar.DisplayValue = values[i].Value;
            bar.Highlighted = values[i].Highlighted;
            if (values[i].Animated)
                bar.AnimateFromZero();
            _bars.Add(bar);
        }
    }
}
