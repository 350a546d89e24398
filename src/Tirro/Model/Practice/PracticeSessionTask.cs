namespace Tirro.Model;

/// <summary>A task of the daily practice. A session has at most one of each card type. The member "unlockedAt" isn't
/// used today.</summary>
[GenerateCursors]
public sealed record PracticeSessionTask(string title, string subtitle, string cardType, string unlockedAt, string link)
{
    public PracticeSessionTask() : this("", "", "", "", "") { }

    public bool Completed { get; init; }
}
