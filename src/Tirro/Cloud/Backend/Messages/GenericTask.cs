namespace Modules.Scheduler;

/// <summary>A task whose meaning only its receiver knows.</summary>
public sealed record GenericTask(IReadOnlyDictionary<string, string> Parameters) : ISchedulerTask
{
    public IReadOnlyDictionary<string, object?> Properties =>
        Parameters.ToDictionary(static p => p.Key, static object? (p) => p.Value);
}
