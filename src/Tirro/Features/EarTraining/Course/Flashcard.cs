namespace Tirro.EarTraining;

/// What every kind of card tells.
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

/// A question, and how the learner did with it. Every answer gives a new card.
internal sealed record Flashcard<T>(
    T Challenge, string ID, string Title, string Prompt, int Repetitions = 0, bool Completed = false, int Views = 0,
    string PoolName = "") : IFlashcard
{
    private const float RateOfNewCard = 0.25f;

    /// Hears of every answer, with the new card and whether it was right.
    public Action<Flashcard<T>, bool>? OnUpdate { get; init; }

    public bool IsNew => Views == 0;

    /// Right answers in a row against all answers.
    public float CorrectRate => Views < 1 ? RateOfNewCard : (float)Repetitions / Views;

    public Flashcard<T> Update(bool complete)
    {
        var answered = this with
        {
            Repetitions = complete ? Repetitions + 1 : 0, Completed = complete, Views = Views + 1,
        };
        OnUpdate?.Invoke(answered, complete);
        return answered;
    }
}
