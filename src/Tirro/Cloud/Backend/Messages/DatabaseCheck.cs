namespace Ostra.Cloud.Firebase;

/// <summary>The task runs only if a node holds the expected value by then.</summary>
public sealed record DatabaseCheck(string Address, object? Expected) : ISchedulerProperties
{
    public IReadOnlyDictionary<string, object?> Properties => new Dictionary<string, object?>
    {
        ["type"] = "rtdb", ["db-url"] = Address, ["expected"] = Expected,
    };
}
