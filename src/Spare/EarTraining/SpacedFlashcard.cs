namespace Tirro.EarTraining;

/// <summary>A card that returns after increasing intervals as long as the learner knows it.</summary>
/// <param name="Easiness">The factor by which the interval grows after each right answer.</param>
/// <param name="Repetitions">The number of right answers since the last wrong one.</param>
/// <param name="Interval">The days from the latest answer to the next presentation.</param>
/// <param name="ExpectedSolveTime">The expected time for an answer, in seconds.</param>
internal sealed record SpacedFlashcard(
    string ID, string Title, string Prompt, float Easiness = 2.5f, int Repetitions = 0, float Interval = 1,
    float ExpectedSolveTime = 3, DateTime CurrentPresentation = default, DateTime NextPresentation = default,
    bool Completed = false, int Views = 0) : IFlashcard
{
    private const float MinEasiness = 1.3f;

    public bool IsNew => Views == 0;

    private static DateTime Now => Stage.Running.Clock.LocalNow.DateTime;

    /// <summary>Returns the card with the current time as the start of the question.</summary>
    public SpacedFlashcard Present() => this with { CurrentPresentation = Now, Completed = false };

    /// <summary>Returns the card after a right (complete) or wrong answer, with the time of its next
    /// presentation.</summary>
    public SpacedFlashcard Update(bool complete)
    {
        var repetitions = complete ? Repetitions + 1 : 0;
        var quality = CalculateQuiality(complete, (float)(Now - CurrentPresentation).TotalSeconds);
        var easiness = CalculateEasinessFactor(Easiness, quality);
        var interval = CalculateInterval(repetitions, Interval, easiness);
        return this with
        {
            Easiness = easiness,
            Repetitions = repetitions,
            Interval = interval,
            NextPresentation = Now.AddDays(interval),
            Completed = complete,
            Views = Views + 1,
        };
    }

    public SpacedFlashcard Complete() => Update(true);

    public SpacedFlashcard Fail() => Update(false);

    /// <summary>Returns the card after it was skipped. It returns as soon as a failed one, but doesn't count as more
    /// difficult.</summary>
    public SpacedFlashcard Skip() => this with
    {
        NextPresentation = Now.AddDays(CalculateInterval(0, Interval, Easiness)),
        Completed = false,
        Views = Views + 1,
    };

    /// <summary>Returns the quality of an answer: 5 in the expected time, down to 1.25 if it took twice as long, and 0
    /// if it was wrong.</summary>
    public float CalculateQuiality(bool complete, float timeToSolve)
    {
        var delay = Math.Clamp((timeToSolve - ExpectedSolveTime) / ExpectedSolveTime, 0, 1);
        var smoothDelay = delay * delay * (3 - 2 * delay);
        return complete ? (0.25f * smoothDelay + (1 - smoothDelay)) * 5 : 0;
    }

    /// <summary>Returns the new easiness after an answer, by the formula of the SuperMemo 2 method.</summary>
    public float CalculateEasinessFactor(float currentEF, float quality) =>
        Math.Max(MinEasiness, currentEF + (0.1f - (5 - quality) * (0.08f + 0.02f * (5 - quality))));

    /// <summary>Returns the days until the card returns. A failed one returns after a tenth of a day; the others follow
    /// the SuperMemo 2 method.</summary>
    public float CalculateInterval(int repetition, float currentInterval, float easinessFactor) => repetition switch
    {
        0 => 0.1f,
        1 => 1,
        2 => 6,
        _ => currentInterval * easinessFactor,
    };
}

/// <summary>Provides the cards that are due. A card whose id is already in the pool isn't added.</summary>
internal sealed class SpacedFlashcardPool : IFlashcardPool<SpacedFlashcard>
{
    private readonly OrderedDictionary<string, SpacedFlashcard> _flashcards = [];

    public IReadOnlyCollection<SpacedFlashcard> AllCards => _flashcards.Values;

    public void AddFlashcard(SpacedFlashcard card) => _flashcards.TryAdd(card.ID, card);

    public void SubmitFlashcard(SpacedFlashcard flashcard)
    {
        if (_flashcards.ContainsKey(flashcard.ID))
            _flashcards[flashcard.ID] = flashcard;
    }

    /// <summary>Returns the next card, or null if there are none. Cards that were seen before and are due come
    /// first.</summary>
    public SpacedFlashcard? GetFlashcard()
    {
        var cards = SortedFlashcards();
        return cards.Find(static card => !card.IsNew) is { } reviewed
            && reviewed.NextPresentation <= Stage.Running.Clock.LocalNow.DateTime ? reviewed : cards.FirstOrDefault();
    }

    /// <summary>Returns the cards, with the next one first.</summary>
    public List<SpacedFlashcard> SortedFlashcards() =>
        [.. _flashcards.Values.OrderBy(static card => card.NextPresentation)];
}

/// <summary>A card that asks for a chord progression.</summary>
internal sealed record FlashcardChordSequence(
    SpacedFlashcard Flashcard, bool IsIntro, IReadOnlyList<SamplerSequence> SamplerSequences,
    IReadOnlyList<string> ChordOptions, IReadOnlyList<string> Answer, IReadOnlyList<string> CorrectAnswer)
{
    public bool IsCorrect => Answer.SequenceEqual(CorrectAnswer);

    public bool IsComplete => Answer.Count == CorrectAnswer.Count;
}

/// <summary>A card that asks for one of several options.</summary>
internal sealed record FlashcardSingleChoice(
    SpacedFlashcard Flashcard, bool IsIntro, IReadOnlyList<SamplerSequence> SamplerSequences,
    IReadOnlyList<string> Options, string Answer, string CorrectAnswer);
