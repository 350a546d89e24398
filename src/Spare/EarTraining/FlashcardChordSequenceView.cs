/*
 * Keeps the learner's answer in the card itself, which is the view's model. Each click swaps in a
 * changed copy, and the update that follows redraws the slots, the verdict and the frame from it.
 * The buttons and slots are created on demand during such updates and then reused for later cards.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A card on which the learner names several chords, one after another. It shows whether they are right after
/// each, or at the end.</summary>
internal sealed class FlashcardChordSequenceView : ViewModelComponent<FlashcardChordSequence?>
{
    private const float FadeSeconds = 0.5f;

    private readonly bool _judgesAtEnd;
    private readonly SceneObject _chords = BuildRow("Chords");
    /// <summary>
    /// A second row with the same buttons, which the frame gets for its introduction only if the
    /// verdict comes at the end.
    /// </summary>
    private readonly SceneObject _introChords = BuildRow("Chords");
    private readonly SceneObject _answer = BuildRow("Answer");
    private readonly List<(RoundedImage Background, TextLabel Name)> _slots = [];
    private readonly FadingMessage _success = new("That's it.", "surface-success");
    private readonly FadingMessage _failure = new("Nearly. Listen again.", "surface-error");
    private readonly FlashcardFrame _frame;

    public FlashcardChordSequenceView(ISynthAudioPlayer player, bool judgesAtEnd)
    {
        _judgesAtEnd = judgesAtEnd;
        // The verdict's object is inactive if each chord is judged at once, which hides both
        // messages even when they are set as shown. Otherwise its fixed height keeps room for
        // them.
        _frame = new(
            player, "Which chords are these?", ContinueFromIntro, judgesAtEnd ? [_introChords] : [], _answer, _chords,
            Buttons.Tertiary("Clear", OnClearChordsClicked), new SceneObject("Verdict", active: judgesAtEnd)
            {
                new LayoutElement { Preferred = new(-1, FadingMessage.Height) }, _success.Object, _failure.Object,
            });
        _frame.Object.Add(this);
    }

    public void ContinueFromIntro() => Swap(static card => card is null ? null : card with { IsIntro = false });

    /// <summary>Adds a chord, unless the sequence is complete.</summary>
    public void OnChordClicked(string chord) => Swap(card =>
        card is null or { IsComplete: true } ? card : card with { Answer = [.. card.Answer, chord] });

    public void OnClearChordsClicked() => Swap(static card => card is null ? null : card with { Answer = [] });

    protected override void ModelDidUpdate(FlashcardChordSequence? card)
    {
        base.ModelDidUpdate(card);
        // Without a card, everything stays as it was last drawn.
        if (card is null)
            return;
        // Only empty rows are filled, so the buttons come from the first card with options. Later
        // cards need the same options.
        foreach (var row in new[] { _chords, _introChords }.Where(static row => row.Children.Count == 0))
        {
            row.With(card.ChordOptions.Select(chord =>
                Buttons.Secondary(chord, () => OnChordClicked(chord), Anchored.Middle(72, Buttons.CardHeight))));
        }

        // Slots are added but never removed. After a card with four chords, one with three reuses
        // the first three slots and hides the fourth.
        while (_slots.Count < card.CorrectAnswer.Count)
            AddSlot();
        for (var i = 0; i < _slots.Count; i++)
            UpdateAnswer(card, i);
        // Both messages are hidden until the answer is complete, so clearing it also takes the
        // verdict away.
        _success.IsShown = card is { IsComplete: true, IsCorrect: true };
        _failure.IsShown = card is { IsComplete: true, IsCorrect: false };
        _frame.Show(card.Flashcard.Title, card.IsIntro, card.SamplerSequences);
    }

    private static SceneObject BuildRow(string name) => new(name)
    {
        new LayoutElement { Preferred = new(-1, 52) }, new HorizontalGroup { Spacing = 8, Alignment = new(0.5f, 0.5f) },
    };

    private void AddSlot()
    {
        RoundedImage background = new() { Radius = 12, Colour = Theme.Colour("surface-sunken") };
        var name = Parts.Label("", "Title 2", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        _slots.Add((background, name));
        _answer.Add(new SceneObject("Slot")
        {
            new LayoutElement { Preferred = new(52) }, background, new SceneObject("Name") { RectNode.Fill(), name },
        });
    }

    /// <summary>
    /// Draws one slot. If the chords I, IV, V are right and the answer so far is I, V, the first
    /// slot shows success, the second an error, and the third stays neutral with the placeholder
    /// text. When judging at the end, all three are neutral until the answer is complete, though
    /// the chosen names are visible.
    /// </summary>
    private void UpdateAnswer(FlashcardChordSequence card, int index)
    {
        var (background, name) = _slots[index];
        var answer = card.Answer.ElementAtOrDefault(index);
        background.Object.Active = index < card.CorrectAnswer.Count;
        name.Text = answer ?? EarTrainingChallenge.Hidden;
        background.TweenColour(Theme.Colour(
            answer is null || _judgesAtEnd && !card.IsComplete ? "surface-sunken"
            : answer == card.CorrectAnswer.ElementAtOrDefault(index) ? "surface-success"
            : "surface-error"), FadeSeconds);
    }
}
