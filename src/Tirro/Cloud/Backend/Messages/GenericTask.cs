namespace Ostra.Cloud.Firebase;

/// <summary>A task whose meaning only its receiver knows.</summary>
public sealed record GenericTask(IReadOnlyDictionary<string, string> Parameters) : ISchedulerProperties
{
    public IReadOnlyDictionary<string, object?> Properties =>
        Parameters.ToDictionary(static p => p.Key, static object? (p) => p.Value);
}
