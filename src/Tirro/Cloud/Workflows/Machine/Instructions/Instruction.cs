using System.Globalization;
using System.Text.RegularExpressions;

namespace Orvo.Workflow.Instructions;

/// <summary>A step of a program, with the address of the one that follows. Values travel as texts; how they are read is
/// the same in every culture.</summary>
public abstract partial class Instruction : IWorkflowNode
{
    private const int DaysOfWeek = 7;

    /// <summary>None where the program ends.</summary>
    public string? ContinueAddress { get; set; }

    public virtual void Execute(IExecutionEngine engine) => engine.Jump(ContinueAddress, ExecutionJumpMode.Jump);

    public static string FiberVariable(string name) => "%" + name;

    public static string WorkflowVariable(string name) => name;

    public static string UserVariable(string name) => "@" + name;

    /// <summary>What is no number counts as 0.</summary>
    public static double ToNumber(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return 0;
        if (double.TryParse(
            text, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out var number))
        {
            return number;
        }

        Log.Warning($"\"{text}\" is no number.");
        return 0;
    }

    /// <summary>What is no date is the first of all.</summary>
    public static DateTime ToDate(string? text) => TryToDate(text, out var date) ? date : DateTime.MinValue;

    public static bool TryToDate(string? text, out DateTime date) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out date);

    /// <summary>"1 week 2 days" or "1h30m"; units count whole, and once each.</summary>
    public static TimeSpan ToTimespan(string? text) =>
        TimeSpan.FromDays(
            DaysOfWeek * FindTimespanUnitCount(text, "(w|week|weeks)") + FindTimespanUnitCount(text, "(d|day|days)"))
        + TimeSpan.FromHours(FindTimespanUnitCount(text, "(h|hour|hours)"))
        + TimeSpan.FromMinutes(FindTimespanUnitCount(text, "(m|min|mins|minute|minutes)"))
        + TimeSpan.FromSeconds(FindTimespanUnitCount(text, "(s|sec|secs|second|seconds)"));

    public static double FindTimespanUnitCount(string? text, string suffixPattern)
    {
        var found = Regex.Match((text ?? "").ToLowerInvariant(), $@"([0-9]+)\s*{suffixPattern}");
        return found.Success ? double.Parse(found.Groups[1].ValueSpan, CultureInfo.InvariantCulture) : 0;
    }

    /// <summary>The next "hh:mm" on the same clock; any other text leaves the date as it is.</summary>
    public static DateTime NextTimeOfDay(DateTime date, string? time)
    {
        if (TimeOfDay().Match(time ?? "") is not { Success: true } found)
            return date;
        TimeOnly wanted = new(
            int.Parse(found.Groups[1].ValueSpan, CultureInfo.InvariantCulture),
            int.Parse(found.Groups[2].ValueSpan, CultureInfo.InvariantCulture));
        var next = date.Date + wanted.ToTimeSpan();
        return next < date ? next.AddDays(1) : next;
    }

    /// <summary>The first day from this one on whose English name occurs in the text.</summary>
    public static DateTime NextDayOfWeek(DateTime date, string? day)
    {
        for (var i = 0; i < DaysOfWeek; i++)
        {
            if ((day ?? "").Contains(date.AddDays(i).DayOfWeek.ToString(), StringComparison.OrdinalIgnoreCase))
                return date.AddDays(i);
        }

        return date;
    }

    /// <summary>In a shorter month its last day.</summary>
    public static DateTime NextDayOfMonth(DateTime date, string? day)
    {
        var wanted = int.Parse(day ?? "", CultureInfo.InvariantCulture);
        var second = date.AddTicks(-(date.Ticks % TimeSpan.TicksPerSecond));
        var next = second.AddDays(Math.Clamp(wanted, 1, DateTime.DaysInMonth(date.Year, date.Month)) - date.Day);
        return next < date ? next.AddMonths(1) : next;
    }

    [GeneratedRegex("^([0-9][0-9]):([0-9][0-9])")]
    private static partial Regex TimeOfDay();
}
