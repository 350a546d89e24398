using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The slider for the tempo of a strumming pattern, from half of the original tempo to all of it.</summary>
internal sealed class StrumTempoSlider
{
    private const float MinRelativeTempo = 0.5f;
    private const float BeatsWidth = 66;

    private readonly Action<float> _changed;
    private readonly TempoBar _bar;

    /// <summary>Takes a handler that gets the tempo, relative to the original.</summary>
    public StrumTempoSlider(Action<float> changed)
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

    /// <summary>The chosen tempo, relative to the original, from 0.5 to 1.</summary>
    public float RelativeTempo { get; private set; }

    public void RefreshStrummingTempoDisplay(float relativeTempo)
    {
        RelativeTempo = Math.Clamp(relativeTempo, MinRelativeTempo, 1);
        _bar.Slider.SetWithoutEvent(RelativeTempo);
        _bar.Label.SetTempoLabel(TempoAt(RelativeTempo, OriginalTempo), "bpm");
    }

    public static int TempoAt(float relativeTempo, int originalTempo) =>
        (int)MathF.Round(relativeTempo * originalTempo);

    /// <summary>Handles a move of the slider. It rounds the tempo to whole beats a minute, so that the learner can set
    /// a metronome to the same.</summary>
    private void UpdateStrummingTempoBar()
    {
        var relativeTempo = Math.Max(_bar.Slider.Fraction, MinRelativeTempo);
        if (OriginalTempo > 0)
            relativeTempo = (float)TempoAt(relativeTempo, OriginalTempo) / OriginalTempo;
        RefreshStrummingTempoDisplay(relativeTempo);
        _changed(RelativeTempo);
    }
}
