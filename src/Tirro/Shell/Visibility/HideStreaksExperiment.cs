using Modules.Init;
using Orvo.Core.Persistence;
using Orvo.Remoting;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>An experiment that hides streaks. Learners who had one when it began still see them.</summary>
public sealed class HideStreaksExperiment : SingletonBehaviour<HideStreaksExperiment>
{
    private const string Key = "t3_exp_hidestreaks";

    /// <summary>Whether the learner had a streak when the experiment began.</summary>
    private readonly ApplicationPersistentValue<bool> _isStreakedUser = new("isStreakedUser");
    private IRemoteConfig? _config;

    /// <summary>Whether streaks are shown.</summary>
    public Observable<bool> Streaks { get; } = new(true);

    public bool StreaksEnabled
    {
        get => Streaks.Value;
        set => Streaks.Value = value;
    }

    protected override void OnAwake() => CheckExp().LogErrors();

    protected override void DestroyStep()
    {
        _config?.OnConfigChanged -= UpdateStreaks;
        base.DestroyStep();
    }

    /// <summary>Begins the experiment once the learner's progress is loaded, which tells whether they have a
    /// streak.</summary>
    private async Task CheckExp()
    {
        await CoreModelLocator.CoreModel.WaitFor(static model => model.ProfileLoaded);
        var config = await ServiceManager.DependOn<IRemoteConfig>(typeof(HideStreaksExperiment));
        if (!Exists)
            return;
        if (!_isStreakedUser.Exists)
        {
            _isStreakedUser.Value =
                Progression.GetConsecutiveWeeks(Progression.ProgressionData.Value.ProgressionEvents) > 0;
        }

        _config = config;
        _config.OnConfigChanged += UpdateStreaks;
        UpdateStreaks();
    }

    private void UpdateStreaks() => StreaksEnabled = _config?.GetBool(Key) != true || _isStreakedUser.Value;
}
