using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The slider for the tempo of a pattern, from half of the original to all of it.</summary>
internal sealed class StrummingTempo
{
    private const float MinRelativeTempo = 0.5f;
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
            RefreshStrummingTempoDisplay(RelativeTempo);
        }
    }

    public float RelativeTempo { get; private set; }

    public void RefreshStrummingTempoDisplay(float relativeTempo)
    {
        RelativeTempo = Math.Clamp(relativeTempo, MinRelativeTempo, 1);
        _bar.Slider.SetWithoutEvent(RelativeTempo);
        _bar.Label.SetTempoLabel(TempoAt(RelativeTempo, OriginalTempo), "bpm");
    }

    public static int TempoAt(float relativeTempo, int originalTempo) =>
        (int)MathF.Round(relativeTempo * originalTempo);

    /// <summary>Rounds the tempo to whole beats a minute, so that another metronome stays in step.</summary>
    private void UpdateStrummingTempoBar()
    {
        var relativeTempo = Math.Max(_bar.Slider.Fraction, MinRelativeTempo);
        if (OriginalTempo > 0)
            relativeTempo = (float)TempoAt(relativeTempo, OriginalTempo) / OriginalTempo;
        RefreshStrummingTempoDisplay(relativeTempo);
        _changed(RelativeTempo);
    }
}
