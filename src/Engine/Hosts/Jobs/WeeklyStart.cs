namespace Engine;

/// <summary>When the system starts a program, and with which words behind its name.</summary>
/// <param name="Name">Of the job, unique among those of the user.</param>
/// <param name="Title">Shown to those who look through their jobs.</param>
internal sealed record WeeklyStart(
    string Name, string Title, string Program, string Words, int Hour, IReadOnlyList<DayOfWeek> Days);
