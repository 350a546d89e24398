using Modules.Init;
using Orvo.Remoting;

namespace Tirro.Shell;

/// <summary>An experiment: new learners who want to tune begin with the tuner.</summary>
public sealed class Funnel5Experiment : SingletonBehaviour<Funnel5Experiment>
{
    private const string Key = "t3_exp_funnel5";

    /// <summary>The learner's answer to what they want to do.</summary>
    private const string TunerUser = "Tune my ukulele";

    private bool _isEnabled;

    public static bool IsExperimentEnabled => Instance is { _isEnabled: true };

    /// <summary>Whether the learner is part of the experiment, and wants to tune.</summary>
    public static bool IsEnabledAndTunerUser =>
        IsExperimentEnabled && UserProps.TryGetUserProperty("mainfocus", out var focus) && focus == TunerUser;

    protected override void OnAwake() => ServiceManager.Get<IRemoteConfig>().Then(config =>
    {
        UpdateVariantFromRemoteConfig(config);
        config.OnConfigChanged += () => UpdateVariantFromRemoteConfig(config);
    });

    private void UpdateVariantFromRemoteConfig(IRemoteConfig config) => _isEnabled = config.GetBool(Key);
}
