using Modules.Init;
using Orvo.Remoting;

namespace Orvo.UI.Visual;

/// <summary>Shows or hides an object by a value of the remote configuration.</summary>
public sealed class RemoteConfigSceneObjectVisibility : LifecycleBehaviour
{
    private IRemoteConfig? _remoteConfig;

    public string Key { get; set; } = "";

    public SceneObject? TargetSceneObject { get; set; }

    /// <summary>The value until the configuration is loaded.</summary>
    public bool DefaultRcValue { get; set; }

    public bool Inverse { get; set; }

    /// <summary>Shows or hides the object for a value of the configuration.</summary>
    public void UpdateIt(bool value) => TargetSceneObject?.Active = value != Inverse;

    protected override void WakeStep()
    {
        UpdateIt(DefaultRcValue);
        ServiceManager.Get<IRemoteConfig>().Then(config =>
        {
            if (!Exists)
                return;
            _remoteConfig = config;
            SubscribeUntilDestroy(() => config.OnConfigChanged += Refresh, () => config.OnConfigChanged -= Refresh);
            Refresh();
        });
    }

    private void Refresh() => UpdateIt(_remoteConfig?.GetBool(Key) ?? DefaultRcValue);
}
