/*
 * Serves configuration values from a sorted dictionary that a test fills directly. The typed
 * getters all start from GetString, which returns an empty text for a missing key. Fetches
 * complete at once and change nothing, and storing a value does not invoke OnConfigChanged.
 */
using Orvo.Remoting;
using Promise = Orvo.Core.Promise;

namespace Support;

/// <summary>A remote configuration whose values are set by a test.</summary>
internal sealed class FixedConfig : SortedDictionary<string, string>, IRemoteConfig
{
    public FixedConfig() : base(StringComparer.Ordinal) { }

    public Action? OnConfigChanged { get; set; }

    public Promise InitialFetch => Promise.Resolved();

    /// <summary>
    /// Defaults are ignored, so a key stays missing until a test sets it.
    /// </summary>
    public void SetDefaultConfig(IReadOnlyDictionary<string, object> defaults) { }

    public string GetString(string key) => this.GetValueOrDefault(key, "");

    /// <summary>
    /// Throws for a missing key, since an empty text is no number.
    /// </summary>
    public int GetInt(string key) => int.Parse(GetString(key));

    public float GetFloat(string key) => float.Parse(GetString(key));

    public bool GetBool(string key) => GetString(key) == "true";

    public byte[] GetBytes(string key) => System.Text.Encoding.UTF8.GetBytes(GetString(key));

    public ValueSource GetSource(string key) => ContainsKey(key) ? ValueSource.Remote : ValueSource.None;

    /// <summary>
    /// Without a prefix it returns all keys, in ordinal order.
    /// </summary>
    public IEnumerable<string> GetKeysByPrefix(string? prefix) =>
        Keys.Where(k => k.StartsWith(prefix ?? "", StringComparison.Ordinal));

    public Promise Fetch(bool forceImmediate = false) => Promise.Resolved();
}
