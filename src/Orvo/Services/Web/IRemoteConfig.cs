namespace Orvo.Remoting;

/// <summary>Where a configuration value comes from: nowhere, the app's defaults, or the server.</summary>
public enum ValueSource
{
    None,
    Default,
    Remote,
}

/// <summary>Configuration values that can be changed on the server.</summary>
public interface IRemoteConfig
{
    Action? OnConfigChanged { get; set; }

    void SetDefaultConfig(IReadOnlyDictionary<string, object> defaults);

    string GetString(string key);

    int GetInt(string key);

    float GetFloat(string key);

    bool GetBool(string key);

    byte[] GetBytes(string key);

    ValueSource GetSource(string key);

    IEnumerable<string> GetKeysByPrefix(string? prefix);

    /// <summary>Resolves after the first attempt to fetch the values.</summary>
    Promise InitialFetch { get; }

    /// <summary>Fetches the values, unless the last ones are still recent or <paramref name="forceImmediate"/> is
    /// set.</summary>
    Promise Fetch(bool forceImmediate = false);
}
