namespace Modules.Scheduler;

/// <summary>A task with any parameters, which are sent to the scheduler as they are.</summary>
public sealed record GenericTask(IReadOnlyDictionary<string, string> Parameters) : ISchedulerTask
{
    public IReadOnlyDictionary<string, object?> Properties =>
        Parameters.ToDictionary(static p => p.Key, static object? (p) => p.Value);
}
