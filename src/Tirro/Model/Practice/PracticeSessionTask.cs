namespace Tirro.Model;

/// <summary>A session holds at most one task of each card type, drawn from those that the learner's progress has
/// unlocked.</summary>
[GenerateCursors]
public sealed record PracticeSessionTask(string title, string subtitle, string cardType, string unlockedAt, string link)
{
    public PracticeSessionTask() : this("", "", "", "", "") { }

    public bool Completed { get; init; }
}
