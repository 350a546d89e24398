namespace Ostra.Cloud.Firebase;

/// <summary>Something that the cloud's scheduler reads as a map.</summary>
public interface ISchedulerProperties
{
    IReadOnlyDictionary<string, object?> Properties { get; }
}

/// <summary>Tasks that the cloud does for the learner at a later time, also while the application does not
/// run.</summary>
public interface IScheduler
{
    Task<string> Add(DateTime timestamp, ISchedulerProperties task, params IEnumerable<ISchedulerProperties> checks);

    Task Clear(string taskId);

    ISchedulerProperties CheckProfile(string path, object? expectedValue);

    ISchedulerProperties CheckWorkflowVariable(string symbol, object? expectedValue);
}
