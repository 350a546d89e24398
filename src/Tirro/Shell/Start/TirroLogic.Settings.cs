/*
 * Keeps the onboarding template and the trigger settings in step with the remote configuration.
 * FollowRemoteConfig waits for the configuration and stores it, and RemoteConfigChanged reads it
 * then and at each change until the controller is destroyed.
 */
using Modules.Init;
using Orvo.Remoting;

namespace Tirro.Shell;

/// What the remote configuration decides about a launch.
public sealed partial class TirroLogic
{
    private string _perTriggerJson = "";

    public enum TemplateUrlType
    {
        Onboarding,
        WelcomeBack,
    }

    public readonly record struct TemplateUrlSetting(TemplateUrlType Type, string RemoteConfigKey);

    /// Without one there is no onboarding.
    public string? OnboardingTemplateUrl { get; set; }

    /// Keys that begin so replace the paths of templates.
    public IReadOnlyList<TemplateUrlSetting> TemplateUrlSettings { get; init; } = [];

    public string PerTriggerRemoteConfigKey { get; init; } = "t3_psc_rc_trigger_config";

    public string FirstPageAfterInstallRemoteConfigKey { get; init; } = "t3_onboarding_first_page";

    public string FirstPageAfterInstallBaritoneRemoteConfigKey { get; init; } = "t3_onboarding_first_page_baritone";

    public bool TryGetRemoteOption(string key, out string? value)
    {
        // The key is looked up first, so an absent one gives null and false, as does a call before
        // the configuration is there.
        value = _remoteConfig?.GetKeysByPrefix("").Contains(key) == true ? _remoteConfig.GetString(key) : null;
        return value is not null;
    }

    private async Task FollowRemoteConfig()
    {
        var config = await ServiceManager.DependOn<IRemoteConfig>(typeof(TirroLogic));
        _remoteConfig = config;
        RemoteConfigChanged();
        // Resolved after the first read, so that whoever waits for it finds the values in place.
        _remoting.Resolve();
        SubscribeUntilDestroy(
            () => config.OnConfigChanged += RemoteConfigChanged, () => config.OnConfigChanged -= RemoteConfigChanged);
    }

    private void RemoteConfigChanged()
    {
        // The last onboarding setting with a non-empty value wins; without one, the former
        // template stays.
        foreach (var (type, key) in TemplateUrlSettings)
            if (type == TemplateUrlType.Onboarding
                && ValuesOf(key).FirstOrDefault(static value => value.Length > 0) is { } url)
                OnboardingTemplateUrl = url;
        // An empty value replaces the former text, but a missing key keeps it.
        _perTriggerJson = ValuesOf(PerTriggerRemoteConfigKey).FirstOrDefault() ?? _perTriggerJson;
    }

    /// <summary>
    /// An empty prefix gives nothing, so a setting without a key can't match every value.
    /// </summary>
    private IEnumerable<string> ValuesOf(string prefix) =>
        prefix.Length > 0 && _remoteConfig is { } config ? config.GetKeysByPrefix(prefix).Select(config.GetString) : [];
}
