/*
 * Runs an endless loop over a pool of numbered cards. The pool gives a card to the view, the
 * learner's action on it produces an updated card, and that goes back to the pool before the next
 * one is taken. Each round logs the card's scheduling values.
 */
namespace Tirro.EarTraining;

/// <summary>Tests the order in which cards return after they are solved, failed or skipped.</summary>
internal sealed class DebugFlashcardsPoolView : Behaviour
{
    private readonly FlashcardView _flashcardView = new();
    private readonly SpacedFlashcardPool _pool = new();

    public DebugFlashcardsPoolView(int flashcardsCount)
    {
        InitFlashcards(flashcardsCount);
        // The card that goes back to the pool is the one returned by the call, not the one that
        // was shown.
        _flashcardView.OnWin.AddListener(card => Submit("Win", card.Complete()));
        _flashcardView.OnFail.AddListener(card => Submit("Fail", card.Fail()));
        _flashcardView.OnSkip.AddListener(card => Submit("Skip", card.Skip()));
        _flashcardView.Object.Add(this);
    }

    /// <summary>The cards in the order in which they will return.</summary>
    public IReadOnlyList<SpacedFlashcard> Flashcards => _pool.SortedFlashcards();

    public void PresentNewFlashcard()
    {
        // If the pool has no card to give, the view keeps the previous one.
        if (_pool.GetFlashcard() is { } card)
            _flashcardView.SetValue(card.Present());
        else
            Log.Error("No flashcards available");
    }

    protected override void StartStep() => PresentNewFlashcard();

    private void InitFlashcards(int count)
    {
        for (var i = 0; i < count; i++)
            _pool.AddFlashcard(new($"Flashcard{i}", $"Flashcard {i}", $"Prompt {i}"));
    }

    private void Submit(string outcome, SpacedFlashcard card)
    {
        _pool.SubmitFlashcard(card);
        Log.Warning(
            $"{outcome}: {card.Title} views={card.Views} completed={card.Completed} easiness={card.Easiness} "
            + $"repetitions={card.Repetitions} interval={card.Interval} next={card.NextPresentation}");
        // Comes after the submission, so that the pool chooses with the new result in mind.
        PresentNewFlashcard();
    }
}
