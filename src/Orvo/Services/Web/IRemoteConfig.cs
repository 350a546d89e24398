namespace Orvo.Remoting;

using Promise = Orvo.Core.Promise;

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

    Promise InitialFetch { get; }

    Promise Fetch(bool forceImmediate = false);
}
