namespace Ostra.Cloud.Firebase;

/// Tasks that the cloud does for the learner at a later time, also while the application does not run.
public interface IScheduler
{
    Task<string> Add(DateTime timestamp, ISchedulerProperties task, params IEnumerable<ISchedulerProperties> checks);

    Task Clear(string taskId);

    ISchedulerProperties CheckProfile(string path, object? expectedValue);

    ISchedulerProperties CheckWorkflowVariable(string symbol, object? expectedValue);
}
