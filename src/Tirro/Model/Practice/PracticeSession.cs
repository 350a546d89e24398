namespace Tirro.Model;

/// <summary>The daily practice of one day, in local time. The tasks are null before the first session was
/// created.</summary>
[GenerateCursors]
public sealed record PracticeSession(
    DateTime Timestamp, List<PracticeSessionTask>? Tasks, DateTime LastCompletion, bool Locked, bool Animate)
{
    public PracticeSession() : this(default, null, default, false, false) { }

    public bool Completed { get; init; }
}
