namespace Ostra.Cloud.Firebase;

/// Something that the cloud's scheduler reads as a map.
public interface ISchedulerProperties
{
    IReadOnlyDictionary<string, object?> Properties { get; }
}

/// Tasks that the cloud does for the learner at a later time, also while the application does not run.
public interface IScheduler
{
    Task<string> Add(DateTime timestamp, ISchedulerProperties task, params IEnumerable<ISchedulerProperties> checks);

    Task Clear(string taskId);

    ISchedulerProperties CheckProfile(string path, object? expectedValue);

    ISchedulerProperties CheckWorkflowVariable(string symbol, object? expectedValue);
}
