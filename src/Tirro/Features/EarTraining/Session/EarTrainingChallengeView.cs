/*
 * Forms the common base of the question views: it lays out text, prompt card and options, while
 * subclasses decide how an option looks and how an answer is shown. Each new value passes through
 * ModelDidUpdate, which sets the text, prepares the sound, builds new options if the question's id
 * has changed, and calls ShowAnswer last. LateStep then fits the height of the options to the
 * space left. The answers may sit under another parent than the question, which the layout and the
 * enabling steps both take into account.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Shows a question: its text and sound, a card with its chords, and the options below.</summary>
internal abstract class EarTrainingChallengeView : ViewModelComponent<EarTrainingChallenge?>
{
    private const float ChordSize = 72;

    /// <summary>The height of the row of chords, with their names.</summary>
    private const float ChordRowHeight = 94;
    private const float ChordGap = 8;
    private const float MaxGap = 16;
    private const float InnerWidth = 340;
    private const float OptionHeight = 76;
    private const float OptionChordSize = 48;
    private const float MinOptionHeight = 36;
    private const float OptionGap = 10;

    /// <summary>The height of what surrounds the question and its options: the topic above them and the bar
    /// below.</summary>
    private const float SurroundingHeight = 28 + SessionBar.Height + 16;

    /// <summary>Questions with fewer characters are written in large letters.</summary>
    private const int MaxLargeCharacters = 28;

    private readonly TextLabel _description =
        Parts.Label("", "Heading 3", null, HorizontalAlignment.Center);
    private readonly PromptPlayer _player;
    private readonly ProgressBar _playbackProgressIndicator;
    private readonly SceneObject _promptCard;
    private readonly SceneObject _chords;
    private readonly SceneObject _options;
    private readonly SceneObject _clearButton;
    private readonly SceneObject _answersContainer;
    /// <summary>
    /// Governs input and opacity of the options and the Clear button together, since it sits on
    /// their common container.
    /// </summary>
    private readonly Group _inputGroup = new();

    /// <summary>The id of the question whose options are shown.</summary>
    private string? _shownId;
    /// <summary>
    /// The height last given to the options. Zero means that it has to be applied anew.
    /// </summary>
    private float _optionHeight;

    /// <summary>
    /// The object starts inactive, so whoever builds the view has to activate it to show a
    /// question.
    /// </summary>
    protected EarTrainingChallengeView(string name, PromptPlayer player, AnswerArea answers)
    {
        _player = player;
        var bar = Progress.Bar(Anchored.Middle(0, Progress.Height), 0, "blue/400");
        _playbackProgressIndicator = bar.GetOrAdd<ProgressBar>();
        bar.Get<LayoutElement>()?.Flexible = new(1, -1);
        _clearButton = Buttons.Tertiary("Clear", Clear, Anchored.Middle(96, Buttons.CardHeight));
        _chords = new("Chords")
        {
            new LayoutElement { Preferred = new(-1, ChordRowHeight) },
            new HorizontalGroup { Spacing = ChordGap, Alignment = new(0.5f, 0.5f) },
        };
        _options = new("Options") { new VerticalGroup { Spacing = OptionGap, ForceExpand = (true, false) } };
        _answersContainer = new("Answers")
        {
            new VerticalGroup { Spacing = 4, ForceExpand = (true, false) }, _inputGroup, _options, _clearButton,
        };
        _promptCard = Cards.Column("Prompt", 12, _chords, new SceneObject("Sound")
        {
            new LayoutElement { Preferred = new(-1, Buttons.CardHeight) },
            new HorizontalGroup { Spacing = 12, Alignment = new(0, 0.5f) },
            Buttons.Round("volume", PlayPrompt, Anchored.Middle(44, 44), "white/default", "blue/400"), bar,
        });
        // The new object becomes this component's Object.
        _ = new SceneObject(name, active: false)
        {
            this, new VerticalGroup { Spacing = 16, ForceExpand = (true, false) },
            new SceneObject("Question") { _description }, _promptCard, _answersContainer,
        };
        // Needs Object, so it has to come after the scene object above is built. LateStep
        // recognises the other placement by the container's parent.
        _answersContainer.Add(new WideScreenParent(Object, answers));
    }

    /// <summary>Raised when the question is answered, with whether it was right.</summary>
    public SceneEvent<bool> OnAnswered { get; init; } = [];

    /// <summary>
    /// A subclass that returns false gets no prompt card, and no clip is set up for it.
    /// </summary>
    public virtual bool HasPrompt => true;

    /// <summary>Whether the learner can answer. The page sets it to false while the question can't be heard.</summary>
    public bool CanAnswer
    {
        get => _inputGroup.Interactable;
        set => (_inputGroup.Interactable, _inputGroup.Alpha) = (value, value ? 1 : 0.4f);
    }

    /// <summary>
    /// The id stays the same, so the options are kept and only the answer is drawn again.
    /// </summary>
    public void Clear() => Swap(static challenge => challenge is null ? null : challenge with { Answer = [] });

    public void PlayPrompt()
    {
        if (Value is { } challenge)
            _player.PlayPrompt(challenge);
    }

    protected PromptPlayer Player => _player;

    /// <summary>The area that is visible without scrolling.</summary>
    public RectNode? Viewport { get; set; }

    /// <summary>Fits the options into the space below the question, or into the full height if they are beside
    /// it.</summary>
    protected override void LateStep()
    {
        var count = _options.Children.Count;
        var isBeside = _answersContainer.Parent != Object;
        // Below the question, the view's own height without the answers is what the question takes
        // up, and the rest of the viewport is free. With no viewport the result is negative, and
        // the options get their minimum height.
        var available = isBeside ? _answersContainer.Parent!.Rect.Height
            : (Viewport?.Height ?? 0) - SurroundingHeight - Rect.Height + _answersContainer.Rect.Height;
        // Room for the Clear button is kept even while it is hidden, so the options don't change
        // size when it appears.
        var optionsHeight = available - Buttons.CardHeight;
        // Solves count * height + (count - 1) * gap = space for the height. Four options in 300
        // give 310 / 4 - 10 = 67.5, and 4 * 67.5 + 30 is 300 again. The limits are 36 and 76, so
        // many options can still need more than the space.
        var height = Math.Clamp(
            (optionsHeight + OptionGap) / Math.Max(1, count) - OptionGap, MinOptionHeight, OptionHeight);
        // This runs in each frame, so tiny differences are ignored to avoid setting the layout
        // again and again.
        if (Math.Abs(height - _optionHeight) < 0.5f)
            return;
        _optionHeight = height;
        foreach (var option in _options.Children)
            option.Get<LayoutElement>()?.Preferred = new(-1, height);
    }

    protected override void EnableStep()
    {
        // Under another parent the container doesn't follow this view's active state, so it is
        // switched here and in DisableStep.
        _answersContainer.Active = true;
        base.EnableStep();
    }

    protected override void DisableStep()
    {
        base.DisableStep();
        _answersContainer.Active = false;
    }

    protected override void ModelDidUpdate(EarTrainingChallenge? challenge)
    {
        base.ModelDidUpdate(challenge);
        // Null leaves the last question as it was drawn.
        if (challenge is null)
            return;
        _description.Text = ChordWords.ToPrintedSigns(challenge.Description ?? "");
        _description.Style = Theme.Text(_description.Text.Length < MaxLargeCharacters ? "Heading 2" : "Heading 3") with
        {
            Align = HorizontalAlignment.Center,
        };
        _promptCard.Active = HasPrompt;
        if (HasPrompt)
        {
            // The player is handed in from outside, so it is given this view's bar before the clip
            // is set up.
            _player.PlaybackProgressIndicator = _playbackProgressIndicator;
            _player.SetupPromptAudioClip(challenge);
        }

        // Each answer also arrives as a new value. Comparing ids keeps the buttons, and with them
        // the keyboard focus, until the question itself changes.
        if (_shownId != challenge.Id)
        {
            _shownId = challenge.Id;
            foreach (var old in _options.Children.ToArray())
                old.DestroyNow();
            _options.With(challenge.Options.Select(option => BuildOption(challenge, option)));
            // Differs from any allowed height by more than the tolerance, so LateStep sizes the
            // new options even if the height is the same as before.
            _optionHeight = 0;
            // The focused button may just have been destroyed, so focus goes to the first new
            // option. Without keyboard focus none is forced on the learner.
            if (Stage.Running.Keys.Focused is not null)
                Stage.Running.Keys.Focus(_options.GetBelow<Button>());
        }

        // Needs at least one answer to take back, and goes away once the question is judged.
        _clearButton.Active = challenge is { Answer.Count: > 0, IsJudged: false };
        ShowAnswer(challenge);
    }

    /// <summary>
    /// Called once for each option when a question first appears, not after each answer. What
    /// depends on the answer belongs in ShowAnswer, which runs right after it and at each later
    /// change.
    /// </summary>
    protected abstract SceneObject BuildOption(EarTrainingChallenge challenge, string option);

    /// <summary>Shows what the learner has answered so far.</summary>
    protected abstract void ShowAnswer(EarTrainingChallenge challenge);

    /// <summary>
    /// Subclasses pass the chords to display. The buttons are kept while their number stays the
    /// same, so that a changed state fades in from the old colours; an empty list hides the row.
    /// </summary>
    protected void ShowChords(IReadOnlyList<EarTrainingChordButtonModel> chords)
    {
        _chords.Active = chords.Count > 0;
        if (_chords.Children.Count != chords.Count)
        {
            foreach (var old in _chords.Children.ToArray())
                old.DestroyNow();
            // Five chords get (340 - 32) / 5 = 61.6 each, while four would get 79 and are held at
            // 72.
            var size = Math.Min(ChordSize, (InnerWidth - ChordGap * (chords.Count - 1)) / Math.Max(1, chords.Count));
            // Spreads what is left over: four chords of 72 leave 52 for three gaps, about 17.3,
            // which is cut to 16. The lower bound of 1 avoids dividing by zero for a single chord.
            _chords.GetOrAdd<HorizontalGroup>().Spacing = Math.Clamp(
                (InnerWidth - size * chords.Count) / Math.Max(1, chords.Count - 1), ChordGap, MaxGap);
            _chords.With(chords.Select(_ => new EarTrainingChordButton(size).Object));
        }

        foreach (var (i, chord) in chords.Index())
            _chords.Children[i].Get<EarTrainingChordButton>()?.SetValue(chord);
    }

    /// <summary>
    /// In the order of the question's options, so a subclass can match them by index.
    /// </summary>
    protected IEnumerable<SceneObject> OptionButtons => _options.Children;

    /// <summary>Builds a row that can be pressed, with the chord of the option if it has one.</summary>
    protected static SceneObject BuildRow(string option, string text, RoundedImage background)
    {
        SceneObject row = new(option)
        {
            new LayoutElement { Min = new(-1, MinOptionHeight), Preferred = new(-1, OptionHeight) }, background,
            new Button(),
            new FocusRing { Radius = Cards.Radius }, new HoverShade { Radius = Cards.Radius },
        };
        var chord = ChordWords.ChordIn(option);
        if (chord is not null)
        {
            // Tied to the left edge and to the full height of the row less 8, so the chord follows
            // the height that LateStep sets.
            RectNode chordRect = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f) };
            chordRect.Position = new(14, 0);
            chordRect.SizeDelta = new(OptionChordSize, -8);
            row.Add(new SceneObject("Chord")
            {
                chordRect, ChordBalls.Build(Anchored.Middle(OptionChordSize, OptionChordSize), chord).Object
                    .With(new FillScaled { MaxScale = 1 }),
            });
        }

        // With a chord the text starts at 74: 14 before the chord, 48 for it and 12 after it.
        return row.With(Parts.Text(
            ChordWords.ToPrintedSigns(text), "Title 1", Anchored.Inside(chord is null ? 20 : 74, 0, 56, 0),
            vertical: VerticalAlignment.Middle));
    }

    protected static RoundedImage BuildBackground() => new() { Radius = Cards.Radius, Shadow = Theme.Elevation("1") };
}
