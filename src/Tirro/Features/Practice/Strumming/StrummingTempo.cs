using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Chooses how fast a pattern is strummed: from half its own tempo up to the whole.</summary>
internal sealed class StrummingTempo
{
    private const float Slowest = 0.5f;
    private const float BeatsWidth = 66;

    private readonly Action<float> _changed;
    private readonly TempoBar _bar;

    /// <summary>Tells the part of the pattern's own tempo.</summary>
    public StrummingTempo(Action<float> changed)
    {
        _changed = changed;
        _bar = new(UpdateStrummingTempoBar, BeatsWidth);
        RefreshStrummingTempoDisplay(1);
    }

    public SceneObject Object => _bar.Object;

    /// <summary>In beats a minute.</summary>
    public int OriginalTempo
    {
        get;
        set
        {
            field = value;
            RefreshStrummingTempoDisplay(Part);
        }
    }

    public float Part { get; private set; }

    public void RefreshStrummingTempoDisplay(float part)
    {
        Part = Math.Clamp(part, Slowest, 1);
        _bar.Slider.SetWithoutEvent(Part);
        _bar.Label.SetTempoLabel(TempoAt(Part, OriginalTempo), "bpm");
    }

    public static int TempoAt(float part, int originalTempo) => (int)MathF.Round(part * originalTempo);

    /// <summary>In whole beats, so that another metronome at the tempo that is shown keeps in step.</summary>
    private void UpdateStrummingTempoBar()
    {
        var part = Math.Max(_bar.Slider.Part, Slowest);
        RefreshStrummingTempoDisplay(OriginalTempo > 0 ? (float)TempoAt(part, OriginalTempo) / OriginalTempo : part);
        _changed(Part);
    }
}
