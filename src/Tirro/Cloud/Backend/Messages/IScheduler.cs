namespace Modules.Scheduler;

/// <summary>Something that the cloud's scheduler reads as a map.</summary>
public interface ISchedulerProperties
{
    IReadOnlyDictionary<string, object?> Properties { get; }
}

/// <summary>What the cloud shall do.</summary>
public interface ISchedulerTask : ISchedulerProperties;

/// <summary>What must hold for it.</summary>
public interface ISchedulerCheck : ISchedulerProperties;

/// <summary>Tasks that the cloud does for the learner at a later time, also while the application does not
/// run.</summary>
public interface IScheduler
{
    Task<string> Add(DateTime timestamp, ISchedulerTask task, params IEnumerable<ISchedulerCheck> checks);

    Task Clear(string taskId);

    ISchedulerCheck CheckProfile(string path, object? expectedValue);

    ISchedulerCheck CheckWorkflowVariable(string symbol, object? expectedValue);
}
