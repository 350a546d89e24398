using Orvo.Core.User;

namespace Tirro.Model;

using Orvo.Core;

/// Keeps the learner's counters in the model, in place of single values in the profile.
public sealed class TirroUsageModel(IMutableObservable<PersistentUsageData> usage) : UsageModel
{
    private readonly IMutableObservable<string> _firstLaunch =
        usage.Cursor(static (ref PersistentUsageData data) => ref data.firstLaunch);

    private readonly IMutableObservable<string> _firstVersion =
        usage.Cursor(static (ref PersistentUsageData data) => ref data.firstVersion);

    private readonly IMutableObservable<DateTime> _sessionBegin =
        usage.Cursor(static (ref PersistentUsageData data) => ref data.sessionBegin);

    private readonly IMutableObservable<DateTime> _sessionEnd =
        usage.Cursor(static (ref PersistentUsageData data) => ref data.sessionEnd);

    private readonly IMutableObservable<int> _sessionCount =
        usage.Cursor(static (ref PersistentUsageData data) => ref data.sessionCount);

    public override string FirstLaunch { get => _firstLaunch.Value; set => _firstLaunch.Reset(value); }
    public override string FirstVersion { get => _firstVersion.Value; set => _firstVersion.Reset(value); }
    public override int SessionCount { get => _sessionCount.Value; set => _sessionCount.Reset(value); }
    public override DateTime SessionBeginDate { get => _sessionBegin.Value; set => _sessionBegin.Reset(value); }
    public override DateTime SessionEndDate { get => _sessionEnd.Value; set => _sessionEnd.Reset(value); }

    public override void IncrementSessionCount() => _sessionCount.Swap(static count => count + 1);

    public Promise<UsageModel> Begin(string? uid, IFirstLaunchAnalytics analytics)
    {
        CoroutineHost.StartCoroutine(Initialize(uid, analytics));
        return ReadyPromise;
    }
}
