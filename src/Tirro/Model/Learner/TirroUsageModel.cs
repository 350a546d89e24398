using Modules.Init;
using Orvo.Core.User;

namespace Tirro.Model;

/// <summary>Keeps the first launch and the number of sessions in the learner's model, in place of single values in the
/// profile.</summary>
public sealed class TirroUsageModel : UsageModel
{
    private readonly IMutableObservable<PersistentUsageData> _usage;

    /// <summary>The counters with the changes of this frame. The first launch reads them back before the model has
    /// them.</summary>
    private PersistentUsageData _counters;

    public TirroUsageModel(IMutableObservable<PersistentUsageData> usage)
    {
        _usage = usage;
        usage.Subscribe(value => _counters = value, ObservableSubscription.Hot);
    }

    /// <summary>Registers the service. It is created after the profile has loaded, which has the counters of earlier
    /// runs.</summary>
    public static void Initialize(Func<Promise> modelReady, Func<IMutableObservable<PersistentUsageData>> usage) =>
        ServiceManager.AddRecipe(async Task<UsageModel> () =>
        {
            var services = ServiceManager.ResolveFor<UsageModel>();
            var (user, analytics) =
                (await services.Async<IAuthenticatedUser>(), await services.Async<IFirstLaunchAnalytics>());
            await modelReady();
            return await new TirroUsageModel(usage()).Begin(user.Value?.Uid, analytics);
        });

    public override string FirstLaunch
    {
        get => _counters.firstLaunch;
        set => Update(data => data with { firstLaunch = value });
    }

    public override string FirstVersion
    {
        get => _counters.firstVersion;
        set => Update(data => data with { firstVersion = value });
    }

    public override int SessionCount
    {
        get => _counters.sessionCount;
        set => Update(data => data with { sessionCount = value });
    }

    public override DateTime SessionBeginDate
    {
        get => _counters.sessionBegin;
        set => Update(data => data with { sessionBegin = value });
    }

    public override DateTime SessionEndDate
    {
        get => _counters.sessionEnd;
        set => Update(data => data with { sessionEnd = value });
    }

    public override void IncrementSessionCount() =>
        Update(static data => data with { sessionCount = data.sessionCount + 1 });

    public Promise<UsageModel> Begin(string? uid, IFirstLaunchAnalytics analytics)
    {
        CoroutineHost.StartCoroutine(Initialize(uid, analytics));
        return ReadyPromise;
    }

    private void Update(Func<PersistentUsageData, PersistentUsageData> change)
    {
        _counters = change(_counters);
        _usage.Swap(change);
    }
}
