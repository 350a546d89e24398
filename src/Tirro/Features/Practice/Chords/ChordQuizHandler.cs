/*
 * Runs one quiz question at a time on a fixed set of cards. Ask fills the cards and resets the
 * state, OnToggle records a choice, and OnSubmitPressed compares its index with the right one. A
 * wrong answer leaves the question open, while a right one locks the cards and reports to the
 * owner, which calls Ask for the next question. The selection, the marks, the two messages and the
 * panel's height change together, through ResetToggles and ShowToast.
 */
using Modules.Audio;
using Orvo.Music.Instrument;
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The chord quiz: asks the learner which of three diagrams shows a chord.</summary>
internal sealed class ChordQuizHandler
{
    /// <summary>The height of the panel at the bottom while it says whether the answer was right.</summary>
    public const float PanelHeightWithMessage = 152;

    private const float Radius = Cards.Radius;
    private const float AnswerWidth = 180;
    private const float AnswerHeight = 248;
    private const float Gap = 12;
    private const float PanelHeight = 112;
    private const float ButtonOffset = 36;
    /// <summary>
    /// The message takes 16 + 48 = 64 of the panel's 152, which leaves 88 for the button and this
    /// smaller offset.
    /// </summary>
    private const float ButtonOffsetBelowMessage = 20;
    private const float MoveSeconds = 0.15f;

    private readonly IReadOnlyList<ChordPracticeItem> _answers;
    /// <summary>
    /// Has the same index as the cards. BuildAnswer fills one place for each card, and ResetToggles
    /// goes through all of them, so the constructor needs exactly three cards.
    /// </summary>
    private readonly SceneObject[] _selectionMarks = new SceneObject[3];
    private readonly SceneObject _toastCorrect;
    private readonly SceneObject _toastIncorrect;
    private readonly SceneObject _submitButton;
    private readonly RectNode _panelRect = Anchored.Bottom(PanelHeight);
    /// <summary>
    /// Kept in a field because its text names the chosen chord after each wrong answer, whereas the
    /// other message never changes.
    /// </summary>
    private readonly TextLabel _incorrectText =
        Parts.Label("", "Title 3", "text-error", vertical: VerticalAlignment.Middle);
    private readonly Action<bool> _onCorrect;
    /// <summary>
    /// Chord names by card index. It is empty until the first question, so OnToggle ignores earlier
    /// taps.
    /// </summary>
    private string[] _chordsInQuiz = [];
    private int _correctIndex;
    /// <summary>
    /// Null while nothing is chosen, which makes a press of the button do nothing.
    /// </summary>
    private int? _selectedAnswer;
    /// <summary>
    /// Stays true until a wrong answer is submitted. Merely choosing another card doesn't change
    /// it.
    /// </summary>
    private bool _isFirstTry;

    /// <param name="answers">The cards that show the answers.</param>
    /// <param name="onCorrect">Called for a correct answer, with whether it was the first one.</param>
    public ChordQuizHandler(IReadOnlyList<ChordPracticeItem> answers, Action<bool> onCorrect)
    {
        _answers = answers;
        _onCorrect = onCorrect;
        _submitButton = Buttons.Primary("Check", OnSubmitPressed,
            Anchored.Bottom(Buttons.Height, ButtonOffset, PageFrame.Margin))
            .With(new MaxFormWidth());
        _toastCorrect = BuildToast("check", "icon-success", "surface-success",
            Parts.Label("That's it.", "Title 3", "text-success-darker", vertical: VerticalAlignment.Middle));
        _toastIncorrect = BuildToast("close", "text-error", "surface-error", _incorrectText);
        Panel = new("Answer")
        {
            _panelRect, new PageFooter(),
            new RoundedImage { Radius = new(28, 28, 0, 0), Shadow = Theme.Elevation("bar") }, _toastCorrect,
            _toastIncorrect, _submitButton,
        };
        // Two columns and two rows need 372 by 508, and the single row of a large window needs 564
        // by 248.
        var answersRect = Anchored.Middle(2 * AnswerWidth + Gap, 2 * AnswerHeight + Gap);
        Answers = new SceneObject("Answers")
        {
            answersRect,
            Responsive.Layouts(answersRect, answersRect, Anchored.Middle(3 * AnswerWidth + 2 * Gap, AnswerHeight)),
        }.With(answers.Select((answer, i) => BuildAnswer(i, answer)));
        // Must come after the answers are built, since it switches off the marks that BuildAnswer
        // stores.
        ResetToggles();
    }

    public SceneObject Panel { get; }

    public SceneObject Answers { get; }

    /// <summary>Asks for a chord. Two random chords of the full set are the wrong answers.</summary>
    public void Ask(string chord, IEnumerable<string> fullSet, IStringInstrumentDefinition instrument)
    {
        var random = Stage.Running.Random;
        var correctIndex = random.NextInt(0, _answers.Count);
        // Wrong answers must have a fingering on this instrument, or their card would have nothing
        // to show. Duplicates go before the shuffle, so no chord is offered twice.
        List<string> answers =
        [
            .. fullSet.Where(other => other != chord && instrument.Chords.Contains(other)).Distinct()
                .OrderBy(_ => random.NextFraction).Take(_answers.Count - 1),
        ];
        // Inserting at the drawn index makes that index the right card's too: F and G with C at 1
        // become F, C, G.
        answers.Insert(correctIndex, chord);
        for (var i = 0; i < answers.Count; i++)
            _answers[i].SetContent([answers[i]], instrument);
        SetupQuizState(correctIndex, [.. answers]);
    }

    /// <summary>Sets which chords the answers show, and which answer is right.</summary>
    public void SetupQuizState(int correctIndex, string[] chords)
    {
        _correctIndex = correctIndex;
        _chordsInQuiz = chords;
        _isFirstTry = true;
        ResetToggles();
    }

    /// <summary>Selects an answer by its index.</summary>
    public void OnToggle(int answer)
    {
        // Ignores taps between two questions, and on empty cards.
        if (_toastCorrect.Active || answer >= _chordsInQuiz.Length)
            return;
        // Clears the previous choice and any message about a wrong answer. It also disables the
        // button, so the lines below have to follow it.
        ResetToggles();
        _selectedAnswer = answer;
        _selectionMarks[answer].Active = true;
        _submitButton.GetOrAdd<SimpleButton>().Disabled = false;
    }

    public void OnSubmitPressed()
    {
        if (_selectedAnswer is not { } selected)
            return;
        // Clears _selectedAnswer, so the choice was copied first. A second press then finds no
        // choice, and a right answer is reported only once for each question.
        ResetToggles();
        if (selected == _correctIndex)
        {
            // The reset removed this mark too. It is shown again so that the right card stays
            // marked until the next question.
            _selectionMarks[selected].Active = true;
            // While this message is active, OnToggle ignores taps. The next call of SetupQuizState
            // hides it, and so opens the cards again.
            ShowToast(_toastCorrect);
            SoundManager.Instance?.PlaySound("QuizCorrect1");
            _onCorrect(_isFirstTry);
            return;
        }

        // Holds for the rest of the question: a wrong answer followed by the right one calls
        // _onCorrect with false. The choice is already cleared, so the learner has to pick a card
        // again.
        _isFirstTry = false;
        _incorrectText.Text =
            $"Oops, that's the {ChordNames.GetPrintedName(_chordsInQuiz[selected])} chord. Try again!";
        ShowToast(_toastIncorrect);
        SoundManager.Instance?.PlaySound("QuizWrong2");
    }

    /// <summary>
    /// Returns to the state with no choice, no message and a low panel. It leaves _isFirstTry
    /// alone, since it also runs within a question.
    /// </summary>
    private void ResetToggles()
    {
        _selectedAnswer = null;
        foreach (var mark in _selectionMarks)
            mark.Active = false;
        _submitButton.GetOrAdd<SimpleButton>().Disabled = true;
        _toastCorrect.Active = _toastIncorrect.Active = false;
        ResizePanel(PanelHeight, ButtonOffset);
    }

    /// <summary>
    /// Doesn't hide the other message, so ResetToggles has to run before it.
    /// </summary>
    private void ShowToast(SceneObject toast)
    {
        toast.Active = true;
        ResizePanel(PanelHeightWithMessage, ButtonOffsetBelowMessage);
    }

    private void ResizePanel(float height, float buttonOffset)
    {
        // Only the height changes. The width is taken over from the current size.
        _panelRect.TweenSizeDelta(_panelRect.SizeDelta with { Y = height }, MoveSeconds).Ease(Ease.OutCubic);
        _submitButton.Rect.TweenPosition(new(0, buttonOffset), MoveSeconds).Ease(Ease.OutCubic);
    }

    /// <summary>Builds an answer. The first two stand side by side, and the third below them. In a large window all
    /// stand in a row.</summary>
    private SceneObject BuildAnswer(int index, ChordPracticeItem item)
    {
        const float columnWidth = AnswerWidth + Gap;
        // In a row, the cards start at 0, 192 and 384, so the last one ends at 564, the full width
        // of that layout.
        var inRow = Anchored.TopLeft(index * columnWidth, 0, AnswerWidth, AnswerHeight);
        // Starts at 96 and 260, which centres the third card below the others: 96 + 90 = 186, half
        // of 372.
        var rect = index == 2
            ? Anchored.TopLeft(columnWidth / 2, AnswerHeight + Gap, AnswerWidth, AnswerHeight)
            : inRow;
        SceneObject mark = new("Chosen")
        {
            RectNode.Fill(), new RoundedImage
            {
                Radius = Radius, Colour = Theme.Colour("blue/50"), Border = 2,
                BorderColour = Theme.Colour("border-selected"),
            },
            new SceneObject("Mark")
            {
                Bottom(), new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("blue/700") },
                Parts.Icon("check", Anchored.Middle(16, 16), "white/default"),
            },
        };
        _selectionMarks[index] = mark;
        return new($"Answer {index + 1}")
        {
            rect, Responsive.Layouts(rect, rect, inRow),
            new RoundedImage { Radius = Radius, Shadow = Theme.Elevation("1") },
            new Button { Clicked = { () => OnToggle(index) } }, new FocusRing { Radius = Radius },
            new HoverShade { Radius = Radius },
            new SceneObject("Open") { Bottom(), new Ring { Thickness = 2, Colour = Theme.Colour("border-strong") } },
            mark, item.Object,
        };

        // The open ring and the check mark both use this place, so the check appears exactly where
        // the ring is. Each call creates a new node, as each object needs its own.
        static RectNode Bottom() => new()
        {
            Anchor = new(0.5f, 0), Pivot = new(0.5f, 0), Position = new(0, 13), SizeDelta = new(26, 26),
        };
    }

    /// <summary>
    /// The caller passes the label in, so it can keep a reference and change the text later. The
    /// sign ends at 14 + 26 = 40, and the label's inset of 52 leaves a gap of 12.
    /// </summary>
    private static SceneObject BuildToast(string icon, string colour, string background, TextLabel label) =>
        new("Result")
        {
            Anchored.Top(48, 16, PageFrame.Margin), new MaxFormWidth(),
            new RoundedImage { Radius = 16, Colour = Theme.Colour(background) },
            new SceneObject("Sign")
            {
                Anchored.Left(14, 26, 26),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(colour) },
                Parts.Icon(icon, Anchored.Middle(16, 16), "white/default"),
            },
            new SceneObject("Words") { Anchored.Inside(52, 0, 12, 0), label },
        };
}
