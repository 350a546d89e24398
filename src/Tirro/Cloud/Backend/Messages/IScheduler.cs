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
    /// <summary>Schedules a task, which runs at this time if all checks hold then. Returns the task's id.</summary>
    Task<string> Add(DateTime timestamp, ISchedulerTask task, params IEnumerable<ISchedulerCheck> checks);

    /// <summary>Cancels a task.</summary>
    Task Clear(string taskId);

    /// <summary>Creates a check that a node of the learner's profile has this value.</summary>
    ISchedulerCheck CheckProfile(string path, object? expectedValue);

    /// <summary>Creates a check that a node of the learner's workflow state has this value.</summary>
    ISchedulerCheck CheckWorkflowVariable(string symbol, object? expectedValue);
}
