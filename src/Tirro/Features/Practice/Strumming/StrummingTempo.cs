using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The slider for the tempo of a pattern, from half of the original to all of it.</summary>
internal sealed class StrummingTempo
{
    private const float Slowest = 0.5f;
    private const float BeatsWidth = 66;

    private readonly Action<float> _changed;
    private readonly TempoBar _bar;

    /// <summary>Takes a handler that gets the tempo, relative to the original.</summary>
    public StrummingTempo(Action<float> changed)
    {
        _changed = changed;
        _bar = new(UpdateStrummingTempoBar, BeatsWidth);
        RefreshStrummingTempoDisplay(1);
    }

    public SceneObject Object => _bar.Object;

    /// <summary>The original tempo, in beats a minute.</summary>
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

    /// <summary>Rounds the tempo to whole beats a minute, so that another metronome stays in step.</summary>
    private void UpdateStrummingTempoBar()
    {
        var part = Math.Max(_bar.Slider.Part, Slowest);
        RefreshStrummingTempoDisplay(OriginalTempo > 0 ? (float)TempoAt(part, OriginalTempo) / OriginalTempo : part);
        _changed(Part);
    }
}
