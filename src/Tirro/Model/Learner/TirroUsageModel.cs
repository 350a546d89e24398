using Modules.Init;
using Orvo.Core.User;

namespace Tirro.Model;

using Orvo.Core;
using Promise = Orvo.Core.Promise;

/// <summary>Keeps the learner's counters in the model, in place of single values in the profile.</summary>
public sealed class TirroUsageModel : UsageModel
{
    private readonly IMutableObservable<PersistentUsageData> _usage;

    /// <summary>The counters with the changes of this frame. The first launch reads them back before the model has
    /// them.</summary>
    private PersistentUsageData _current;

    public TirroUsageModel(IMutableObservable<PersistentUsageData> usage)
    {
        _usage = usage;
        usage.Subscribe(value => _current = value, ObservableSubscription.Hot);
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
        get => _current.firstLaunch;
        set => Update(data => data with { firstLaunch = value });
    }

    public override string FirstVersion
    {
        get => _current.firstVersion;
        set => Update(data => data with { firstVersion = value });
    }

    public override int SessionCount
    {
        get => _current.sessionCount;
        set => Update(data => data with { sessionCount = value });
    }

    public override DateTime SessionBeginDate
    {
        get => _current.sessionBegin;
        set => Update(data => data with { sessionBegin = value });
    }

    public override DateTime SessionEndDate
    {
        get => _current.sessionEnd;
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
        _current = change(_current);
        _usage.Swap(change);
    }
}
