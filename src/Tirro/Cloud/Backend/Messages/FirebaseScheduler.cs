/*
 * Queues tasks for later execution by writing each one as a single map under a fresh id.
 * UserProfile and WorkflowVm must be set before a task is added or a matching check is made, while
 * UserId may stay null. The id that Add returns is what Clear needs to remove the entry.
 */
using Backend;
using Modules.Scheduler;
using Orvo.Core.Extensions;
using Orvo.Core.Utility;

namespace Ostra.Cloud.Firebase;

/// <summary>Adds tasks to the queue of the cloud's scheduler. The properties that can be set describe the learner who
/// is signed in, and are null if nobody is.</summary>
public sealed class FirebaseScheduler : IScheduler
{
    public required DatabaseReference Queue { get; init; }

    public string? UserId { get; set; }

    public DatabaseReference? UserProfile { get; set; }

    public DatabaseReference? WorkflowVm { get; set; }

    public async Task<string> Add(
        DateTime timestamp, ISchedulerTask task, params IEnumerable<ISchedulerCheck> checks)
    {
        var id = UniqueIdentifier.Generate();
        // The map is built before the write starts, so a missing node fails the returned task and
        // leaves the queue unchanged.
        await Queue.Child(id).SetValueAsync(new Dictionary<string, object?>
        {
            ["payload"] = task.Properties,
            ["checks"] = checks.Select(static c => c.Properties).ToList(),
            ["uid"] = UserId,
            ["date"] = timestamp.ToUniversalTime().ToRoundTripString(),
            ["profile"] = RequireSignedIn(UserProfile).Url,
            ["workflow"] = RequireSignedIn(WorkflowVm).Url,
        });
        return id;
    }

    public Task Clear(string taskId) => Queue.Child(taskId).RemoveValueAsync();

    /// <summary>
    /// The URL is fixed here, so a later change of UserProfile doesn't redirect the check.
    /// </summary>
    public ISchedulerCheck CheckProfile(string path, object? expectedValue) =>
        new DatabaseCheck(RequireSignedIn(UserProfile).Child(path).Url, expectedValue);

    public ISchedulerCheck CheckWorkflowVariable(string symbol, object? expectedValue) =>
        new DatabaseCheck(RequireSignedIn(WorkflowVm).Child(symbol).Url, expectedValue);

    private static DatabaseReference RequireSignedIn(DatabaseReference? node) =>
        node ?? throw new InvalidOperationException("Nobody is signed in.");
}
