namespace Tirro.Model;

/// <summary>The daily practice of one day, in local time. The tasks are null before the first session was
/// created.</summary>
/// <param name="Timestamp">The day.</param>
/// <param name="LastCompletion">When a task was last completed.</param>
/// <param name="Locked">Whether the daily practice isn't available yet, since the first lessons aren't
/// finished.</param>
/// <param name="Animate">Whether the card shows the session's unlocking once.</param>
[GenerateCursors]
public sealed record PracticeSession(
    DateTime Timestamp, List<PracticeSessionTask>? Tasks, DateTime LastCompletion, bool Locked, bool Animate)
{
    public PracticeSession() : this(default, null, default, false, false) { }

    /// <summary>Whether all tasks were completed once. It stays true if another task is added later.</summary>
    public bool Completed { get; init; }
}
