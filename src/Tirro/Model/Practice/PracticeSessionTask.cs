namespace Tirro.Model;

/// <summary>A task of the daily practice. A session has at most one of each card type.</summary>
/// <param name="cardType">The kind of lesson that the task repeats, such as "skill_quiz".</param>
/// <param name="unlockedAt">The number of modules that the learner must have completed to get the task.</param>
/// <param name="link">The URL of the page on which the task is done.</param>
[GenerateCursors]
public sealed record PracticeSessionTask(string title, string subtitle, string cardType, string unlockedAt, string link)
{
    public PracticeSessionTask() : this("", "", "", "", "") { }

    public bool Completed { get; init; }
}
