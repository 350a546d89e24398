namespace Modules.Scheduler;

/// <summary>A task whose parameters only its receiver understands.</summary>
public sealed record GenericTask(IReadOnlyDictionary<string, string> Parameters) : ISchedulerTask
{
    public IReadOnlyDictionary<string, object?> Properties =>
        Parameters.ToDictionary(static p => p.Key, static object? (p) => p.Value);
}
