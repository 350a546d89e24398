namespace Modules.Scheduler;

/// <summary>The task runs only if a node holds the expected value by then.</summary>
public sealed record DatabaseCheck(string Url, object? ExpectedValue) : ISchedulerCheck
{
    public IReadOnlyDictionary<string, object?> Properties => new Dictionary<string, object?>
    {
        ["type"] = "rtdb", ["db-url"] = Url, ["expected"] = ExpectedValue,
    };
}
