namespace Tirro.UI;

/// <summary>A circle with the name of a chord, in the chord's colour. During the count-in it shows the number of the
/// beat instead.</summary>
public sealed class ChordBall : Behaviour
{
    private Sequence? _pulsatorSequence;
    private bool _hasStarted;
    private string _chord = "";

    /// <summary>Shows names of one character.</summary>
    public required TextLabel TextMajor { get; init; }

    /// <summary>Shows names of two or three characters.</summary>
    public required TextLabel TextShort { get; init; }

    /// <summary>Shows the root of longer names.</summary>
    public required TextLabel TextLong0 { get; init; }

    /// <summary>Shows what follows the root in longer names.</summary>
    public required TextLabel TextLong1 { get; init; }

    public required ColorStyler FillStyler { get; init; }
    public required ColorStyler OutlineStyler { get; init; }
    public required IReadOnlyList<ColorStyler> TextStylers { get; init; }

    /// <summary>Grows behind the ball and fades out.</summary>
    public required Graphic PulsatorSphere { get; init; }

    /// <summary>The ball without its pulse. It swings a little when the pulse starts.</summary>
    public required RectNode MainContentWrap { get; init; }

    /// <summary>How far the pulse grows, relative to the ball.</summary>
    public float PulseScale { get; init; } = 3;

    public string ChordOutlineStyle { get; init; } = "chord-outline";
    public string ChordTextStyle { get; init; } = "text-on-chord";
    public string CountInFillStyle { get; init; } = "chord-count-in";
    public string CountInOutlineStyle { get; init; } = "chord-outline";
    public string CountInTextStyle { get; init; } = "chord-count-in-text";

    /// <summary>The name of the chord. A part after a "-" is a note for the song's author, and isn't shown.</summary>
    public string Chord
    {
        get => _chord;
        set
        {
            _chord = ChordNames.GetPrintedName(value.Split('-')[0]);
            UpdateTexts();
            DoUpdate();
        }
    }

    public Colour PulsatorColor { get => PulsatorSphere.Colour; set => PulsatorSphere.Colour = value; }

    /// <summary>Updates the colours.</summary>
    public void DoUpdate()
    {
        if (_chord.Length == 0)
            return;
        var isCountIn = char.IsDigit(_chord[0]);
        FillStyler.StyleKey = isCountIn ? CountInFillStyle : $"{char.ToLowerInvariant(_chord[0])}-chord";
        OutlineStyler.StyleKey = isCountIn ? CountInOutlineStyle : ChordOutlineStyle;
        foreach (var styler in TextStylers)
            styler.StyleKey = isCountIn ? CountInTextStyle : ChordTextStyle;
    }

    /// <summary>Shows a pulse, as on each beat.</summary>
    public void Pulsate()
    {
        if (!_hasStarted)
            return;
        _pulsatorSequence ??= CreatePulse();
        _pulsatorSequence.Rewind();
        _pulsatorSequence.Play();
    }

    protected override void StartStep() => _hasStarted = true;

    protected override void DestroyStep() => _pulsatorSequence?.Kill();

    private void UpdateTexts()
    {
        var rootLength = _chord.Length > 1 && (_chord[1] is '\u266f' or '\u266d') ? 2 : 1;
        var isLong = _chord.Length > 3;
        TextMajor.Text = _chord.Length == 1 ? _chord : "";
        TextShort.Text = _chord.Length is 2 or 3 ? _chord : "";
        TextLong0.Text = isLong ? _chord[..rootLength] : "";
        TextLong1.Text = isLong ? _chord[rootLength..] : "";
    }

    private Sequence CreatePulse()
    {
        var fading = PulsatorSphere.Object.GetOrAdd<Group>();
        Sequence pulse = new(this);
        pulse.Insert(0, PulsatorSphere.Rect.TweenScale(PulseScale, 2).Ease(Ease.OutQuart));
        pulse.Insert(0, fading.TweenAlpha(0, 2).Ease(Ease.OutQuart));
        pulse.Insert(0, MainContentWrap.TweenScale(1.5f, 0));
        pulse.Insert(0, MainContentWrap.TweenScale(0.9f, 0.3f).Ease(Ease.OutSine));
        pulse.Insert(0.3f, MainContentWrap.TweenScale(1.1f, 0.1f).Ease(Ease.OutSine));
        pulse.Insert(0.4f, MainContentWrap.TweenScale(1, 0.1f).Ease(Ease.InOutCubic));
        pulse.KeepAfterEnd().Paused();
        return pulse;
    }
}
