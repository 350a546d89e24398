namespace Modules.Scheduler;

/// <summary>A check that a node of the database holds the expected value.</summary>
public sealed record DatabaseCheck(string Url, object? ExpectedValue) : ISchedulerCheck
{
    public IReadOnlyDictionary<string, object?> Properties => new Dictionary<string, object?>
    {
        ["type"] = "rtdb", ["db-url"] = Url, ["expected"] = ExpectedValue,
    };
}
