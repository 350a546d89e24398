namespace Engine;

/// <summary>When the system starts a program, and with which arguments.</summary>
/// <param name="Name">Unique among the user's jobs.</param>
/// <param name="Title">Shown in the system's list of jobs.</param>
internal sealed record WeeklyStart(
    string Name, string Title, string Program, string Arguments, int Hour, IReadOnlyList<DayOfWeek> Days);
