/*
 * Shows one chord of a question as a ball with its name, a smaller detail line and the full name
 * beneath. A new model goes through ModelDidUpdate, which splits the name, hides everything
 * telling if the chord is closed, and picks the colours for the state. Texts and border change at
 * once, while ColorTransition fades the ball and its lettering from their present colours.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Whether a chord of a question is shown, hidden or judged.</summary>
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

    private readonly TextLabel _nameLabel;
    private readonly TextLabel _detailLabel;
    private readonly TextLabel _fullNameLabel = BuildLabel("Caption 1");
    private readonly RoundedImage _background = new() { Radius = CornerRadius.Capsule, Border = 2 };
    private readonly RectNode _nameRect = RectNode.Fill();
    /// <summary>
    /// The fade started last, kept so that the next one can stop it.
    /// </summary>
    private Tween? _tween;

    public EarTrainingChordButton(float size)
    {
        _nameLabel = BuildLabel("Chord 1");
        _detailLabel = BuildLabel("Chord 3");
        // The lettering grows with the ball: a size of 72 gives letters of 28.8 on lines of 31.68.
        _nameLabel.Style = _nameLabel.Style with { Size = size * 0.4f, LineHeight = size * 0.44f };
        _nameLabel.Wrap = false;
        _nameLabel.MinSize = 9;
        _fullNameLabel.Wrap = false;
        // The new object becomes this component's Object.
        _ = new SceneObject("Chord")
        {
            Anchored.Middle(size, size + LabelHeight),
            new LayoutElement { Preferred = new(size, size + LabelHeight) }, this,
            new SceneObject("Ball")
            {
                Anchored.Top(size), _background, new FocusRing(),
                new Button { Clicked = { () => OnClicked.Raise(Value) } },
                new SceneObject("Name") { _nameRect, _nameLabel },
                new SceneObject("Detail") { Anchored.Middle(size, size * 0.3f, 0, -size * 0.2f), _detailLabel },
            },
            new SceneObject("Full name") { Anchored.Bottom(LabelHeight - 4, 0, -12), _fullNameLabel },
        };
    }

    /// <summary>
    /// Raised with the model held at the time of the click, which is null if none has been set.
    /// </summary>
    public SceneEvent<EarTrainingChordButtonModel?> OnClicked { get; init; } = [];

    protected override void ModelDidUpdate(EarTrainingChordButtonModel? model)
    {
        base.ModelDidUpdate(model);
        if (model is null)
            return;
        // Splits at the first parenthesis: "ii (Dm)" gives "ii" and "(Dm)". Without one the whole
        // text is the name and the detail stays empty.
        var (name, more) = model.Chord.IndexOf('(') is var from and >= 0
            ? (model.Chord[..from].TrimEnd(), model.Chord[from..]) : (model.Chord, "");
        var isClosed = model.State == EarTrainingChordButtonState.Closed;
        // A closed chord counts as none here, so that neither the full name nor the colour gives
        // the answer away.
        var chord = isClosed ? null : ChordWords.ChordIn(model.Chord);
        _nameLabel.Text = isClosed ? EarTrainingChallenge.Hidden : ChordWords.ToPrintedSigns(name);
        _detailLabel.Text = isClosed ? "" : ChordWords.ToPrintedSigns(more);
        // A detail line takes up the lower part of the ball, so the name is moved up to make room
        // for it.
        _nameRect.SetOffsets(new(8, _detailLabel.Text.Length > 0 ? 12 : 0), new(-8, 0));
        // Left out once the chord is judged, and for names in which no chord is found.
        _fullNameLabel.Text = model.State == EarTrainingChordButtonState.Normal && chord is not null
            ? ChordWords.ToPrintedSigns(EarTrainingChallenge.ExtendedChordName(chord)) : "";
        _background.BorderColour = Theme.Colour(isClosed ? "blue/400" : "chord-outline");
        // The last case is the normal state: the chord's own colour, or a plain blue if the name
        // holds no chord.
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
        // Two fades running at once would both write the same colours, so the old one ends first.
        // Reading the present colours afterwards lets an interrupted fade go on from where it
        // stopped, without a jump.
        _tween?.Kill();
        var oldBackground = _background.Colour;
        var oldText = _nameLabel.Colour;
        // Runs one number from 0 to 1 and mixes both colours by it, which keeps ball and text in
        // step.
        _tween = this.TweenFloat(static () => 0, part =>
        {
            _background.Colour = Colour.Lerp(oldBackground, background, part);
            _nameLabel.Colour = _detailLabel.Colour = Colour.Lerp(oldText, text, part);
        }, 1, TransitionSeconds);
    }
}
