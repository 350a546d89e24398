/*
 * Drives a SpacedFlashcardPool by hand and prints the scheduling values of the card on show. The
 * constructor fills the pool before StartStep asks it for the first card. From then on each button
 * press runs the same loop: Submit hands the answered card back to the pool, and
 * PresentNewFlashcard takes the next one, whose values ModelDidUpdate writes to the labels.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// Tries out in which order cards come back: each is won, lost or skipped.
internal sealed class DebugFlashcardsPoolView : ViewModelComponent<SpacedFlashcard?>
{
    private readonly TextLabel _title = Parts.Label("-", "Heading 2"), _info = Parts.Label("", "Body 2");
    private readonly SpacedFlashcardPool _pool = new();

    public DebugFlashcardsPoolView(int flashcardsCount)
    {
        InitFlashcards(flashcardsCount);
        _ = new SceneObject("Pool")
        {
            this, new VerticalGroup { Spacing = 8, ForceExpand = (true, false) }, new SceneObject("Title") { _title },
            new SceneObject("Info") { _info }, Buttons.Primary("Win", () => Submit(static card => card.Complete())),
            Buttons.Secondary("Fail", () => Submit(static card => card.Fail())),
            Buttons.Quiet("Skip", () => Submit(static card => card.Skip())),
        };
    }

    /// As they will come.
    public IReadOnlyList<SpacedFlashcard> Flashcards => _pool.SortedFlashcards();

    public void PresentNewFlashcard()
    {
        // If the pool has no card to give, the value isn't touched, so the card before stays on
        // display.
        if (_pool.GetFlashcard() is { } card)
            SetValue(card.Present());
        else
            Log.Error("No flashcards available");
    }

    protected override void StartStep() => PresentNewFlashcard();

    protected override void ModelDidUpdate(SpacedFlashcard? card)
    {
        base.ModelDidUpdate(card);
        _title.Text = card?.Title ?? "-";
        _info.Text = card is null ? ""
            : $"Easiness={card.Easiness}\nRepetitions={card.Repetitions}\nInterval={card.Interval}\n"
            + $"Cur presentation={card.CurrentPresentation}\nNext presentation={card.NextPresentation}\n"
            + $"Views={card.Views}\nCompleted={card.Completed}";
    }

    private void InitFlashcards(int count)
    {
        // A count of 3 adds Flashcard0 to Flashcard2. Zero or less leaves the pool empty.
        for (var i = 0; i < count; i++)
            _pool.AddFlashcard(new($"Flashcard{i}", $"Flashcard {i}", $"Prompt {i}"));
    }

    private void Submit(Func<SpacedFlashcard, SpacedFlashcard> answer)
    {
        // Without a card there is nothing to hand in, but the pool is still asked for one.
        if (Value is { } card)
            _pool.SubmitFlashcard(answer(card));
        PresentNewFlashcard();
    }
}
