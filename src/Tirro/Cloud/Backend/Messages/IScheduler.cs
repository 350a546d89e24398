namespace Modules.Scheduler;

/// <summary>An object that is sent to the cloud's scheduler as a map.</summary>
public interface ISchedulerProperties
{
    IReadOnlyDictionary<string, object?> Properties { get; }
}

/// <summary>A task that the cloud's scheduler runs.</summary>
public interface ISchedulerTask : ISchedulerProperties;

/// <summary>A condition without which a task isn't run.</summary>
public interface ISchedulerCheck : ISchedulerProperties;

/// <summary>Schedules tasks in the cloud, which runs them even while the application isn't running.</summary>
public interface IScheduler
{
    Task<string> Add(DateTime timestamp, ISchedulerTask task, params IEnumerable<ISchedulerCheck> checks);

    Task Clear(string taskId);

    ISchedulerCheck CheckProfile(string path, object? expectedValue);

    ISchedulerCheck CheckWorkflowVariable(string symbol, object? expectedValue);
}
