namespace Tirro.EarTraining;

/// <summary>A flashcard with the learner's results.</summary>
internal interface IFlashcard
{
    string ID { get; }
    string Title { get; }
    string Prompt { get; }

    /// <summary>The number of right answers since the last wrong one.</summary>
    int Repetitions { get; }

    /// <summary>The number of all answers.</summary>
    int Views { get; }

    /// <summary>Whether the latest answer was right.</summary>
    bool Completed { get; }

    bool IsNew { get; }
}

/// <summary>A question with the learner's results. Each answer creates a new card.</summary>
internal sealed record Flashcard<T>(
    T Challenge, string ID, string Title, string Prompt, int Repetitions = 0, bool Completed = false, int Views = 0,
    string PoolName = "") : IFlashcard
{
    /// <summary>The rate of a card without answers. Cards with a lower rate are asked first, so new cards come after
    /// those that the learner mostly gets wrong, and before those that are mostly known.</summary>
    private const float RateOfNewCard = 0.25f;

    /// <summary>Called after each answer with the new card, and whether the answer was right.</summary>
    public Action<Flashcard<T>, bool>? OnUpdate { get; init; }

    public bool IsNew => Views == 0;

    /// <summary>The share of right answers in a row among all answers.</summary>
    public float CorrectRate => Views < 1 ? RateOfNewCard : (float)Repetitions / Views;

    /// <summary>Returns the card after an answer.</summary>
    /// <param name="complete">Whether the answer was right.</param>
    public Flashcard<T> Update(bool complete)
    {
        var answered = this with
        {
            Repetitions = complete ? Repetitions + 1 : 0,
            Completed = complete,
            Views = Views + 1,
        };
        OnUpdate?.Invoke(answered, complete);
        return answered;
    }
}
