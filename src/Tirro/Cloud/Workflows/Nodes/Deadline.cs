using System.Globalization;
using Orvo.Core.Extensions;
using Orvo.Workflow.Instructions;

namespace Orvo.Workflow.V1;

/// <summary>Computes a time from the fields of a node. Days and hours are those of the learner's time zone.</summary>
internal sealed class Deadline(NodeFields fields)
{
    private const int DaysPerWeek = 7;
    private const int HoursPerDay = 24;

    private readonly DateTime _date = ReadDate(fields.Text("date"));
    private readonly string? _timeFromNow = fields.Text("timeFromNow");
    private readonly string? _referenceTimeValue = fields.Text("referenceTimeValue");
    private readonly int _dayOfMonth = fields.Int("dayOfMonth", 0);
    private readonly string? _dayOfWeek = fields.Text("dayOfWeek");
    private readonly string? _timeOfDay = fields.Text("timeOfDay");
    private readonly bool[] _allowedDays = ReadDays(fields.List("weeklyWindow"));
    private readonly (int Open, int Close) _allowedHours =
        ReadHours(fields.Int("dailyWindowOpen", 0), fields.Int("dailyWindowClose", HoursPerDay));

    /// <summary>Whether the graph gives a date or a duration.</summary>
    public bool HasTime { get; } = fields.Has("date") || fields.Has("timeFromNow");

    /// <summary>Parses a duration such as "2 days". A minus before it makes it negative.</summary>
    public static TimeSpan TimeFromNow(string text)
    {
        try
        {
            return text.StartsWith('-') ? -Instruction.ToTimespan(text[1..]) : Instruction.ToTimespan(text);
        }
        catch (OverflowException)
        {
            Log.Warning($"Invalid timespan {text}");
            return TimeSpan.Zero;
        }
    }

    public void ComputeDeadline(IExecutionEngine engine, string variable) =>
        engine.SetVariable(variable, ComputeDeadline(engine).ToRoundTripString());

    /// <summary>Computes the time. If it depends on the current one, the state has to be stored before any
    /// effect.</summary>
    public DateTime ComputeDeadline(IExecutionEngine engine)
    {
        var zone = Stage.Running.Clock.Zone;
        var now = engine.GetLogicalTime(ExecutionSideEffects.Unsafe);
        var reference = string.IsNullOrWhiteSpace(_referenceTimeValue)
            ? now
            : Instruction.ToDate(engine.InterpolateString(_referenceTimeValue));
        var start = ToUniversal(reference, zone) + TimeFromNow(engine.InterpolateString(_timeFromNow));
        var time = AddOffset(start, zone.GetUtcOffset(start));
        // The hour has to be moved first, since it could lead to the next day.
        var moved = Instruction.NextTimeOfDay(time, _timeOfDay);
        if (_dayOfMonth != 0)
            moved = Instruction.NextDayOfMonth(moved, _dayOfMonth.ToString(CultureInfo.InvariantCulture));
        moved = Instruction.NextDayOfWeek(moved, _dayOfWeek);
        var date = ToUniversal(_date, zone);
        if (date > ToUniversal(moved, zone))
            moved = AddOffset(date, zone.GetUtcOffset(date));
        moved = MoveIntoWindow(moved);
        // Unchanged times aren't converted back, since an hour in autumn comes twice.
        return moved == time ? start : ToUniversal(moved, zone);
    }

    private static DateTime ToUniversal(DateTime date, TimeZoneInfo zone) => date.Kind == DateTimeKind.Unspecified
        ? DateTime.SpecifyKind(AddOffset(date, -zone.GetUtcOffset(date)), DateTimeKind.Utc)
        : date.ToUniversalTime();

    /// <summary>Adds an offset within the range of dates.</summary>
    private static DateTime AddOffset(DateTime date, TimeSpan offset) => new(
        Math.Clamp(date.Ticks + offset.Ticks, DateTime.MinValue.Ticks, DateTime.MaxValue.Ticks));

    private static DateTime ReadDate(string? text)
    {
        if (!string.IsNullOrEmpty(text) && !Instruction.TryToDate(text, out _))
            Log.Warning($"Invalid date {text}");
        return Instruction.ToDate(text);
    }

    /// <summary>Reads the allowed weekdays. If none is, all are.</summary>
    private static bool[] ReadDays(IReadOnlyList<JsonNode>? window)
    {
        bool[] days = [.. (window ?? []).Take(DaysPerWeek).Select(d => d.Kind == JsonKind.Boolean && d.AsBool)];
        return days.Length == DaysPerWeek && days.Contains(true) ? days : [.. Enumerable.Repeat(true, DaysPerWeek)];
    }

    private static (int Open, int Close) ReadHours(int open, int close) =>
        open < close && open < HoursPerDay && close > 0 ? (open, close) : (0, HoursPerDay);

    private DateTime MoveIntoWindow(DateTime time)
    {
        while (true)
        {
            if (!_allowedDays[(int)time.DayOfWeek])
                time = time.Date.AddDays(1);
            else if (time.Hour < _allowedHours.Open || time.Hour >= _allowedHours.Close)
                time = time.Date.AddHours(time.Hour + 1);
            else
                return time;
        }
    }
}
