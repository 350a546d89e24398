using Orvo.Remoting;

namespace Tirro.Shell;

/// <summary>The settings of a launch from the remote configuration.</summary>
public sealed class LaunchOptions
{
    private IRemoteConfig? _config;
    private string _perTriggerJson = "";

    public enum TemplateUrlType
    {
        Onboarding,

        /// <summary>The template for a learner who returns after a pause. Its settings are ignored.</summary>
        WelcomeBack,
    }

    /// <summary>A kind of template, and the prefix of the keys that can replace its path.</summary>
    public readonly record struct TemplateUrlSetting(TemplateUrlType Type, string RemoteConfigKey);

    /// <summary>Resolves when the configuration was read.</summary>
    public Promise Ready { get; } = new();

    /// <summary>The template of the onboarding, or null for none. The configuration may replace it.</summary>
    public string? OnboardingTemplateUrl { get; set; }

    /// <summary>The prefixes of keys whose values replace the paths of templates.</summary>
    public IReadOnlyList<TemplateUrlSetting> TemplateUrlSettings { get; init; } = [];

    /// <summary>The prefix of keys that hold templates for certain launches.</summary>
    public string PerTriggerRemoteConfigKey { get; init; } = "t3_psc_rc_trigger_config";

    /// <summary>The key of the page that new learners see first.</summary>
    public string FirstPageAfterInstallRemoteConfigKey { get; init; } = "t3_onboarding_first_page";

    /// <summary>The key of the page that new learners with a baritone ukulele see first.</summary>
    public string FirstPageAfterInstallBaritoneRemoteConfigKey { get; init; } = "t3_onboarding_first_page_baritone";

    /// <summary>Gets the value of a key. Returns false if the configuration doesn't contain the key.</summary>
    public bool TryGetRemoteOption(string key, out string? value)
    {
        value = _config?.GetKeysByPrefix("").Contains(key) == true ? _config.GetString(key) : null;
        return value is not null;
    }

    /// <summary>Returns the value of a key, or "" if there is none.</summary>
    public string GetText(string key) => _config?.GetString(key) ?? "";

    /// <summary>The template that the first launch shows instead of the onboarding, or null.</summary>
    public string? FindPerTriggerTemplate()
    {
        if (_perTriggerJson.Length == 0)
            return null;
        try
        {
            var launch = JsonNode.Parse(_perTriggerJson)["app_launch"];
            return TextOf(launch["app_launch_1st"]) ?? TextOf(launch["any"]);
        }
        catch (FormatException error)
        {
            Log.Warning($"[Start] {PerTriggerRemoteConfigKey} isn't used: {error.Message}");
            return null;
        }

        static string? TextOf(JsonNode node) =>
            node.Kind == JsonKind.Text && node.AsText is { Length: > 0 } text ? text : null;
    }

    /// <summary>Reads the settings. Called at the start and after each change.</summary>
    public void Read(IRemoteConfig config)
    {
        _config = config;
        foreach (var (type, key) in TemplateUrlSettings)
            GetRemoteConfigForSetting(type, key);
        _perTriggerJson = GetValues(PerTriggerRemoteConfigKey).FirstOrDefault() ?? _perTriggerJson;
        Ready.TryResolve();
    }

    private void GetRemoteConfigForSetting(TemplateUrlType type, string keyPrefix)
    {
        if (type == TemplateUrlType.Onboarding && GetValues(keyPrefix).ToList() is { Count: > 0 } urls)
            OnboardingTemplateUrl = urls.Find(static url => url.Length > 0);
    }

    private IEnumerable<string> GetValues(string prefix) =>
        prefix.Length > 0 && _config is { } config ? config.GetKeysByPrefix(prefix).Select(config.GetString) : [];
}
