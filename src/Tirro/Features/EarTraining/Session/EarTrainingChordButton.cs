using Tirro.UI;

namespace Tirro.EarTraining;

internal enum EarTrainingChordButtonState
{
    Normal,

    /// <summary>The learner has to find the chord.</summary>
    Closed,
    Correct,
    Incorrect,
}

/// <summary>A chord of a question, and whether the learner has found it.</summary>
internal sealed record EarTrainingChordButtonModel(
    string Chord, EarTrainingChordButtonState State = EarTrainingChordButtonState.Normal);

/// <summary>A round button with a chord, or the placeholder of one. Below it is the chord's full name.</summary>
internal sealed class EarTrainingChordButton : ViewModelComponent<EarTrainingChordButtonModel?>
{
    private const float TransitionSeconds = 0.5f;
    private const float LabelHeight = 22;

    private readonly TextLabel _inner;
    private readonly TextLabel _aux;
    private readonly TextLabel _outer = BuildLabel("Caption 1");
    private readonly RoundedImage _background = new() { Radius = CornerRadius.Capsule, Border = 2 };
    private readonly RectNode _innerRect = RectNode.Fill();
    private Tween? _tween;

    public EarTrainingChordButton(float size)
    {
        _inner = BuildLabel("Chord 1");
        _aux = BuildLabel("Chord 3");
        _inner.Style = _inner.Style with { Size = size * 0.4f, LineHeight = size * 0.44f };
        _inner.Wrap = false;
        _inner.MinSize = 9;
        _outer.Wrap = false;
        _ = new SceneObject("Chord")
        {
            Anchored.Middle(size, size + LabelHeight),
            new LayoutElement { Preferred = new(size, size + LabelHeight) }, this,
            new SceneObject("Ball")
            {
                Anchored.Top(size), _background, new FocusRing(),
                new Button { Clicked = { () => OnClicked.Raise(Value) } },
                new SceneObject("Name") { _innerRect, _inner },
                new SceneObject("More") { Anchored.Middle(size, size * 0.3f, 0, -size * 0.2f), _aux },
            },
            new SceneObject("Said") { Anchored.Bottom(LabelHeight - 4, 0, -12), _outer },
        };
    }

    public SceneEvent<EarTrainingChordButtonModel?> OnClicked { get; init; } = [];

    protected override void ModelDidUpdate(EarTrainingChordButtonModel? model)
    {
        base.ModelDidUpdate(model);
        if (model is null)
            return;
        var (name, more) = model.Chord.IndexOf('(') is var from and >= 0
            ? (model.Chord[..from].TrimEnd(), model.Chord[from..]) : (model.Chord, "");
        var isClosed = model.State == EarTrainingChordButtonState.Closed;
        var chord = isClosed ? null : ChordWords.ChordIn(model.Chord);
        _inner.Text = isClosed ? EarTrainingChallenge.Hidden : ChordWords.ToPrintedSigns(name);
        _aux.Text = isClosed ? "" : ChordWords.ToPrintedSigns(more);
        _innerRect.SetOffsets(new(8, _aux.Text.Length > 0 ? 12 : 0), new(-8, 0));
        _outer.Text = model.State == EarTrainingChordButtonState.Normal && chord is not null
            ? ChordWords.ToPrintedSigns(EarTrainingChallenge.ExtendedChordName(chord)) : "";
        _background.BorderColour = Theme.Colour(isClosed ? "blue/400" : "chord-outline");
        ColorTransition(model.State switch
        {
            EarTrainingChordButtonState.Closed => Theme.Colour("blue/50"),
            EarTrainingChordButtonState.Correct => Theme.Colour("surface-success"),
            EarTrainingChordButtonState.Incorrect => Theme.Colour("surface-error"),
            _ => chord is null ? Theme.Colour("blue/100") : Theme.ChordColour(chord),
        }, Theme.Colour(isClosed ? "blue/700" : "text-on-chord"));
    }

    private static TextLabel BuildLabel(string style) =>
        Parts.Label("", style, null, HorizontalAlignment.Center, VerticalAlignment.Middle);

    private void ColorTransition(Colour background, Colour text)
    {
        _tween?.Kill();
        var oldBackground = _background.Colour;
        var oldText = _inner.Colour;
        _tween = this.TweenFloat(static () => 0, part =>
        {
            _background.Colour = Colour.Lerp(oldBackground, background, part);
            _inner.Colour = _aux.Colour = Colour.Lerp(oldText, text, part);
        }, 1, TransitionSeconds);
    }
}
