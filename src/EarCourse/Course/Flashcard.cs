namespace Tirro.EarTraining;

internal interface IFlashcard
{
    string ID { get; }
    string Title { get; }
    string Prompt { get; }
    int Repetitions { get; }
    int Views { get; }
    bool Completed { get; }
    bool IsNew { get; }
}

/// <summary>A question with the learner's results. Each answer creates a new card.</summary>
internal sealed record Flashcard<T>(
    T Challenge, string ID, string Title, string Prompt, int Repetitions = 0, bool Completed = false, int Views = 0,
    string PoolName = "") : IFlashcard
{
    private const float RateOfNewCard = 0.25f;

    /// <summary>Called after each answer with the new card, and whether the answer was right.</summary>
    public Action<Flashcard<T>, bool>? OnUpdate { get; init; }

    public bool IsNew => Views == 0;

    /// <summary>The share of right answers in a row among all answers.</summary>
    public float CorrectRate => Views < 1 ? RateOfNewCard : (float)Repetitions / Views;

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
