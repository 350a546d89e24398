using System.Globalization;
using System.Text;

namespace Backend;

/// <summary>Where a configuration value comes from: nowhere, the application's defaults, or the cloud.</summary>
public enum ConfigurationSource
{
    None = 0,
    Default = 1,
    Remote = 2,
}

/// <summary>Configuration values that operators publish. Fetched values are used once they are activated; those that
/// were active last are available right after a start.</summary>
public sealed class RemoteConfiguration
{
    private readonly Cloud _cloud;
    private volatile Dictionary<string, string> _active = [];
    private volatile Dictionary<string, string> _defaults = [];
    private volatile Dictionary<string, string> _fetched;
    private DateTimeOffset _fetchTime;

    internal RemoteConfiguration(Cloud cloud)
    {
        _cloud = cloud;
        var active = Path.Combine(cloud.Folder, ConfigurationStore.FileName);
        if (ConfigurationStore.ReadFile(active) is { } values)
            (_active, _fetchTime) = (values, File.GetLastWriteTimeUtc(active));
        _fetched = _active;
    }

    public void SetDefaults(IEnumerable<KeyValuePair<string, object?>> values) =>
        _defaults = values.ToDictionary(v => v.Key, v => Convert.ToString(v.Value, CultureInfo.InvariantCulture) ?? "");

    /// <summary>Fetches the values, unless the last answer is younger than the given time. They are used after the next
    /// activation.</summary>
    public Task FetchAsync(TimeSpan cacheTime) => _cloud.Run(nameof(FetchAsync), async () =>
    {
        var now = _cloud.Options.Time.GetUtcNow();
        if ((now - _fetchTime).Duration() < cacheTime)
            return false;
        var answer = await _cloud.CallAsync(OfflineRule.Fail, "configuration/read");
        (_fetched, _fetchTime) = (TextMap.Parse(answer as string ?? "{}"), now);
        return true;
    });

    /// <summary>Activates the fetched values. Returns false if they are the same as before.</summary>
    public Task<bool> ActivateAsync() => _cloud.Run(null, () =>
    {
        var fetched = _fetched;
        var isNew = fetched.Count != _active.Count || fetched.Except(_active).Any();
        _active = fetched;
        Save(fetched);
        return Task.FromResult(isNew);
    });

    public string GetText(string key) => _active.GetValueOrDefault(key) ?? _defaults.GetValueOrDefault(key) ?? "";

    public byte[] GetBytes(string key) => Encoding.UTF8.GetBytes(GetText(key));

    public long GetLong(string key) =>
        long.TryParse(GetText(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number)
            ? number
            : (long)GetDouble(key);

    public double GetDouble(string key) =>
        double.TryParse(GetText(key), NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : 0;

    public bool GetBool(string key) => GetText(key).ToLowerInvariant() is "1" or "true" or "t" or "yes" or "y" or "on";

    public ConfigurationSource GetSource(string key) =>
        _active.ContainsKey(key) ? ConfigurationSource.Remote
        : _defaults.ContainsKey(key) ? ConfigurationSource.Default
        : ConfigurationSource.None;

    /// <summary>Returns the keys with a prefix, or all, in ordinal order.</summary>
    public IReadOnlyList<string> GetKeys(string? prefix = null) =>
    [
        .. _active.Keys.Union(_defaults.Keys).Where(k => k.StartsWith(prefix ?? "", StringComparison.Ordinal))
            .Order(StringComparer.Ordinal),
    ];

    /// <summary>Publishes a value and tells all devices; null removes the key. For operators and tests.</summary>
    public Task PublishAsync(string key, string? value) => _cloud.Run(nameof(PublishAsync), () => _cloud.CallAsync(
        OfflineRule.Fail, "configuration/publish", CallData.CreateMap(("key", key), ("value", value))));

    /// <summary>Saves the active values for the next start.</summary>
    private void Save(Dictionary<string, string> values)
    {
        try
        {
            // Compare first: the values seldom change, and writing waits for the disk.
            var text = TextMap.ToJson(values);
            if (DeviceFile.Read(_cloud.Folder, ConfigurationStore.FileName) != text)
                DeviceFile.Write(_cloud.Folder, ConfigurationStore.FileName, text);
            File.SetLastWriteTimeUtc(Path.Combine(_cloud.Folder, ConfigurationStore.FileName), _fetchTime.UtcDateTime);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] The configuration couldn't be saved for the next start: " + error.Message);
        }
    }
}
