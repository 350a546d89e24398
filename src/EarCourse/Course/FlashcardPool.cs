using Tirro.Model;

namespace Tirro.EarTraining;

/// <summary>A set of flashcards. It provides the next card to ask, and takes each card back when it is
/// answered.</summary>
internal interface IFlashcardPool<TCard>
{
    IReadOnlyCollection<TCard> AllCards { get; }

    /// <summary>Returns the next card, or null if there are none.</summary>
    TCard? GetFlashcard();

    void SubmitFlashcard(TCard flashcard);
}

/// <summary>The cards of a topic, in their order.</summary>
internal sealed class FlashcardPool<T>(string name) : IFlashcardPool<Flashcard<T>>
{
    /// <summary>The number of cards that the learner has to know to master the topic, even if it has more.</summary>
    private const int FullPoolSize = 10;

    private readonly OrderedDictionary<string, Flashcard<T>> _flashcards = [];

    public string Name { get; set; } = name;

    /// <summary>The number of cards that <see cref="GetFlashcard()"/> has returned.</summary>
    public int SelectionCounter { get; set; }

    public IReadOnlyCollection<Flashcard<T>> AllCards => _flashcards.Values;

    /// <summary>Adds a card, unless there is one with its name.</summary>
    public void AddFlashcard(Flashcard<T> flashcard) =>
        _flashcards.TryAdd(flashcard.ID, flashcard with { PoolName = Name });

    /// <summary>Returns the cards in their order, then starts over.</summary>
    public Flashcard<T>? GetFlashcard() =>
        _flashcards.Count == 0 ? null : _flashcards.GetAt(SelectionCounter++ % _flashcards.Count).Value;

    public Flashcard<T>? GetFlashcard(string id) => _flashcards.GetValueOrDefault(id);

    /// <summary>Returns the first cards, or null if there are none.</summary>
    public Flashcard<T>[]? GetFlashcards(int count) =>
        _flashcards.Count == 0 ? null : [.. _flashcards.Values.Take(count)];

    public void ResetSelectionCounter() => SelectionCounter = 0;

    /// <summary>Puts an answered card back.</summary>
    public void SubmitFlashcard(Flashcard<T> flashcard)
    {
        Log.Detail($"Submit: {flashcard}");
        if (_flashcards.ContainsKey(flashcard.ID))
            _flashcards[flashcard.ID] = flashcard;
    }

    /// <summary>Puts each card back when it is answered, and passes it to <paramref name="answered"/>.</summary>
    public void SubscribeToAnswers(Action<Flashcard<T>> answered)
    {
        foreach (var (id, card) in _flashcards.ToArray())
        {
            _flashcards[id] = card with
            {
                OnUpdate = (now, _) =>
                {
                    SubmitFlashcard(now);
                    answered(now);
                },
            };
        }
    }

    /// <summary>Updates a card from the stored results. Cards of other topics are ignored.</summary>
    public void UpdateFlashcardMastery(EarTrainingFlashcardMasteryData data)
    {
        if (data.ID is { } id && GetFlashcard(id) is { } card)
        {
            _flashcards[id] = card with
            {
                Repetitions = data.Repetitions,
                Views = data.Views,
                Completed = data.Completed,
            };
        }
    }

    public void ResetFlashcardsMastery()
    {
        foreach (var id in _flashcards.Keys.ToArray())
            UpdateFlashcardMastery(new() { ID = id });
    }

    /// <summary>Returns how well the learner knows the topic, from 0 to 1.</summary>
    public float CalculateMastery()
    {
        var completed = _flashcards.Values.Count(static card => card.Completed);
        var viewedCount = _flashcards.Values.Count(static card => card.Views > 0);
        Log.Detail($"CalculateMastery {Name} Total Completed: {completed}, Total Seen: {viewedCount}");
        return completed == 0 ? 0 : (float)completed / Math.Max(Math.Min(_flashcards.Count, FullPoolSize), viewedCount);
    }
}
