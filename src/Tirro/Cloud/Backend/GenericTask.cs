namespace Ostra.Cloud.Firebase;

/// A task whose meaning only its receiver knows.
public sealed record GenericTask(IReadOnlyDictionary<string, string> Parameters) : ISchedulerProperties
{
    public IReadOnlyDictionary<string, object?> Properties =>
        Parameters.ToDictionary(static p => p.Key, static object? (p) => p.Value);
}
