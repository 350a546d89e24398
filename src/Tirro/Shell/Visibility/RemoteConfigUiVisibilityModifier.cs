using Modules.Init;
using Orvo.Remoting;

namespace Tirro.Shell;

/// <summary>Shows an object while a switch of the remote configuration is on. <see cref="DefaultState"/> applies if
/// there is no such switch.</summary>
public sealed class RemoteConfigUiVisibilityModifier : LifecycleBehaviour
{
    private IRemoteConfig? _config;

    public string RemoteConfigKey { get; set; } = "";

    public bool DefaultState { get; set; }

    public SceneObject? Content { get; set; }

    public void OnConfigChanged()
    {
        if (_config is { } config && RemoteConfigKey.Length > 0)
        {
            Content?.Active = config.GetKeysByPrefix(null).Contains(RemoteConfigKey)
                ? config.GetBool(RemoteConfigKey) : DefaultState;
        }
    }

    protected override void WakeStep() => ServiceManager.Get<IRemoteConfig>().Then(config =>
    {
        if (!Exists)
            return;
        _config = config;
        SubscribeUntilDestroy(
            () => config.OnConfigChanged += OnConfigChanged, () => config.OnConfigChanged -= OnConfigChanged);
        OnConfigChanged();
    });
}
