using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Chooses how fast a pattern is strummed: from half its own tempo up to the whole.</summary>
internal sealed class StrummingTempo
{
    private const float Slowest = 0.5f;

    private readonly TempoBar _bar;

    /// <summary>Tells the part of the pattern's own tempo.</summary>
    public StrummingTempo(Action<float> changed)
    {
        _bar = new(() =>
        {
            Show(_bar!.Slider.Part);
            changed(Part);
        });
        Show(1);
    }

    public SceneObject Object => _bar.Object;

    /// <summary>In beats a minute.</summary>
    public int OriginalTempo
    {
        get;
        set
        {
            field = value;
            Show(Part);
        }
    }

    public float Part { get; private set; }

    public void Show(float part)
    {
        Part = Math.Clamp(part, Slowest, 1);
        _bar.Slider.SetWithoutEvent(Part);
        _bar.Label.SetTempoLabel(TempoAt(Part, OriginalTempo), "bpm");
    }

    public static int TempoAt(float part, int originalTempo) => (int)MathF.Round(part * originalTempo);
}
