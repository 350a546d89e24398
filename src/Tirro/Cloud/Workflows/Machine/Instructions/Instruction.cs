using System.Globalization;
using System.Text.RegularExpressions;

namespace Orvo.Workflow.Instructions;

/// <summary>A step of a program, with the address of the next one. Values are stored as texts, in the same format in
/// every culture.</summary>
public abstract partial class Instruction : IWorkflowNode
{
    private const int DaysPerWeek = 7;

    /// <summary>The address of the next step, or null at the end.</summary>
    public string? ContinueAddress { get; set; }

    public virtual void Execute(IExecutionEngine engine) => engine.Jump(ContinueAddress, ExecutionJumpMode.Jump);

    /// <summary>Returns the name by which steps refer to a variable of the fiber, which is one run of a
    /// workflow.</summary>
    public static string FiberVariable(string name) => "%" + name;

    /// <summary>Returns the name by which steps refer to a variable that all runs of the workflow share.</summary>
    public static string WorkflowVariable(string name) => name;

    /// <summary>Returns the name by which steps refer to a variable of the learner.</summary>
    public static string UserVariable(string name) => "@" + name;

    /// <summary>Parses a number. Any other text gives 0.</summary>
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

    /// <summary>Parses a date. Any other text gives the earliest possible one.</summary>
    public static DateTime ToDate(string? text) => TryToDate(text, out var date) ? date : DateTime.MinValue;

    public static bool TryToDate(string? text, out DateTime date) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out date);

    /// <summary>Parses a duration such as "1 week 2 days" or "1h30m". Each unit counts once, in whole
    /// numbers.</summary>
    public static TimeSpan ToTimespan(string? text) =>
        TimeSpan.FromDays(
            DaysPerWeek * FindTimespanUnitCount(text, "(w|week|weeks)") + FindTimespanUnitCount(text, "(d|day|days)"))
        + TimeSpan.FromHours(FindTimespanUnitCount(text, "(h|hour|hours)"))
        + TimeSpan.FromMinutes(FindTimespanUnitCount(text, "(m|min|mins|minute|minutes)"))
        + TimeSpan.FromSeconds(FindTimespanUnitCount(text, "(s|sec|secs|second|seconds)"));

    public static double FindTimespanUnitCount(string? text, string suffixPattern)
    {
        var found = Regex.Match((text ?? "").ToLowerInvariant(), $@"([0-9]+)\s*{suffixPattern}");
        return found.Success ? double.Parse(found.Groups[1].ValueSpan, CultureInfo.InvariantCulture) : 0;
    }

    /// <summary>The next time that the clock shows "hh:mm". Any other text returns the date unchanged.</summary>
    public static DateTime NextTimeOfDay(DateTime date, string? time)
    {
        if (TimeOfDay().Match(time ?? "") is not { Success: true } found)
            return date;
        TimeOnly targetTime = new(
            int.Parse(found.Groups[1].ValueSpan, CultureInfo.InvariantCulture),
            int.Parse(found.Groups[2].ValueSpan, CultureInfo.InvariantCulture));
        var next = date.Date + targetTime.ToTimeSpan();
        return next < date ? next.AddDays(1) : next;
    }

    /// <summary>The first day from this one on whose English name is in the text.</summary>
    public static DateTime NextDayOfWeek(DateTime date, string? day)
    {
        for (var i = 0; i < DaysPerWeek; i++)
        {
            if ((day ?? "").Contains(date.AddDays(i).DayOfWeek.ToString(), StringComparison.OrdinalIgnoreCase))
                return date.AddDays(i);
        }

        return date;
    }

    /// <summary>The next day with this number, or the last day of a shorter month.</summary>
    public static DateTime NextDayOfMonth(DateTime date, string? day)
    {
        var targetDay = int.Parse(day ?? "", CultureInfo.InvariantCulture);
        var second = date.AddTicks(-(date.Ticks % TimeSpan.TicksPerSecond));
        var next = second.AddDays(Math.Clamp(targetDay, 1, DateTime.DaysInMonth(date.Year, date.Month)) - date.Day);
        return next < date ? next.AddMonths(1) : next;
    }

    [GeneratedRegex("^([01][0-9]|2[0-3]):([0-5][0-9])")]
    private static partial Regex TimeOfDay();
}
