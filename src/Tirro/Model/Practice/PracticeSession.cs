namespace Tirro.Model;

/// <summary>The tasks of one day, in local time. There is no list before the first session was made.</summary>
[GenerateCursors]
public sealed record PracticeSession(
    DateTime Timestamp, List<PracticeSessionTask>? Tasks, DateTime LastCompletion, bool Locked, bool Animate)
{
    public PracticeSession() : this(default, null, default, false, false) { }

    public bool Completed { get; init; }
}
