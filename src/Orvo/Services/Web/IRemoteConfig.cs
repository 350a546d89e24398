namespace Orvo.Remoting;

using Promise = Orvo.Core.Promise;

/// <summary>Where a value comes from.</summary>
public enum ValueSource
{
    None,
    Default,
    Remote,
}

/// <summary>Values that steer the application from afar.</summary>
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

    Promise InitialFetch { get; }

    Promise Fetch(bool forceImmediate = false);
}
