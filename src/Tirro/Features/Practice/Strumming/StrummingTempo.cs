using Tirro.UI;

namespace Tirro.Practice;

/// Chooses how fast a pattern is strummed: from half its own tempo up to the whole.
internal sealed class StrummingTempo
{
    private const float Slowest = 0.5f;

    private readonly TempoBar _bar;

    /// Tells the part of the pattern's own tempo.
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

    /// In beats a minute.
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
        _bar.Show(TempoAt(Part, OriginalTempo), "bpm");
    }

    public static int TempoAt(float part, int originalTempo) => (int)MathF.Round(part * originalTempo);
}
