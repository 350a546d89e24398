/*
 * Lets the learner rebuild a heard chord sequence by pressing chord buttons, with one slot for
 * each chord of the correct answer. Clicks don't touch the slots directly: they swap the card for
 * a changed copy, and ModelDidUpdate redraws the answer row, the verdict and the frame from it.
 * The flag given to the constructor decides whether slots are coloured one by one or only once the
 * answer is complete.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// A card whose chords are named one after the other. It tells at each whether it was right, or when all are there.
internal sealed class FlashcardChordSequenceView : ViewModelComponent<FlashcardChordSequence?>
{
    private readonly bool _judgesAtEnd;
    private readonly SceneObject _chords = Row("Chords"), _answer = Row("Answer");
    private readonly TextLabel _verdict = Parts.Label("", "Title 2", null, HorizontalAlignment.Center);
    private readonly FlashcardFrame _frame;

    public FlashcardChordSequenceView(ISynthAudioPlayer player, bool judgesAtEnd)
    {
        _judgesAtEnd = judgesAtEnd;
        _frame = new(player, "Which chords are these?", ContinueFromIntro, _answer, _chords,
            Buttons.Quiet("Clear", OnClearChordsClicked), new SceneObject("Verdict") { _verdict });
        _frame.Object.Add(this);
    }

    public void ContinueFromIntro() => Swap(static card => card is null ? null : card with { IsIntro = false });

    /// Nothing more fits in when the row is full.
    public void OnChordClicked(string chord) => Swap(card =>
        card is null or { IsComplete: true } ? card : card with { Answer = [.. card.Answer, chord] });

    public void OnClearChordsClicked() => Swap(static card => card is null ? null : card with { Answer = [] });

    protected override void ModelDidUpdate(FlashcardChordSequence? card)
    {
        base.ModelDidUpdate(card);
        if (card is null)
            return;
        // The buttons are built only while the row is empty, so that an answer, which also comes
        // through here, doesn't replace the button just pressed.
        if (_chords.Children.Count == 0)
            _chords.With(card.ChordOptions.Select(
                chord => Buttons.Secondary(chord, () => OnChordClicked(chord), Place.Middle(72, Buttons.CardHeight))));
        // Loops over a copy, because destroying a slot changes the list of children.
        foreach (var old in _answer.Children.ToArray())
            old.DestroyNow();
        // With four correct chords and two answers, slots 0 and 1 show the answers, and slots 2
        // and 3 get null and show the placeholder.
        _answer.With(card.CorrectAnswer.Select((right, i) => Slot(card, right, card.Answer.ElementAtOrDefault(i))));
        // Stays empty when each chord is judged by itself, as the slots' colours already tell the
        // result.
        _verdict.Text = !_judgesAtEnd || !card.IsComplete ? ""
            : card.IsCorrect ? "That's it." : "Nearly. Listen again.";
        _frame.Show(card.Flashcard.Title, card.IsIntro, card.SamplerSequences);
    }

    private static SceneObject Row(string name) => new(name)
    {
        new LayoutElement { Preferred = new(-1, 52) }, new HorizontalGroup { Spacing = 8, Alignment = new(0.5f, 0.5f) },
    };

    /// <summary>
    /// The neutral colour is tested first: it covers an empty slot in both modes, and a filled one
    /// while judgement waits for the last chord. Only then is the answer compared with the right
    /// chord.
    /// </summary>
    private SceneObject Slot(FlashcardChordSequence card, string right, string? answer) => new("Slot")
    {
        new LayoutElement { Preferred = new(52) },
        new RoundedImage
        {
            Radius = 12, Colour = Looks.Colour(
                answer is null || _judgesAtEnd && !card.IsComplete ? "surface-sunken"
                : answer == right ? "surface-success" : "surface-error"),
        },
        Parts.Text(
            answer ?? EarTrainingChallenge.Hidden, "Title 2", RectNode.Fill(), null, HorizontalAlignment.Center,
            VerticalAlignment.Middle),
    };
}
