/*
 * Looks up text values by key in two layers, where activated values from the cloud's table hide
 * the defaults set in code. FetchAsync only holds the table's content in memory; ActivateAsync
 * then writes it to the device's file and puts it in force, so a fetch alone changes no answer.
 * The constructor reloads that file, which lets the getters answer before the first fetch.
 * PublishAsync edits the table, and the getters here follow only after another fetch and
 * activation.
 */
using System.Globalization;
using System.Text;
using Microsoft.Data.Sqlite;

namespace Backend;

public enum ConfigurationSource
{
    None = 0,
    Default = 1,
    Remote = 2,
}

/// Values that the operators steer the application with. What was fetched and activated earlier is there at once.
public sealed class RemoteConfiguration
{
    private const string ActiveFile = "configuration.json";

    private readonly Cloud _cloud;
    private Dictionary<string, string> _active = [];
    private Dictionary<string, string> _defaults = [];
    /// <summary>
    /// Null until the first successful fetch of this run, so that fetch ignores the cache time.
    /// </summary>
    private Dictionary<string, string>? _fetched;
    private DateTimeOffset _fetchTime;

    internal RemoteConfiguration(Cloud cloud, SqliteConnection connection)
    {
        _cloud = cloud;
        connection.Run("CREATE TABLE IF NOT EXISTS configuration (key TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID");
        Seed(connection);
        if (DeviceFile.Read(cloud.Options.DeviceFolder, ActiveFile) is { } stored)
            _active = Read(JsonNode.Parse(stored));
    }

    /// <summary>
    /// Replaces all earlier defaults, and throws on a duplicate key. The invariant culture writes
    /// 0.5 as "0.5", which GetDouble can parse anywhere.
    /// </summary>
    public void SetDefaults(IEnumerable<KeyValuePair<string, object?>> values) =>
        _defaults = values.ToDictionary(v => v.Key, v => Convert.ToString(v.Value, CultureInfo.InvariantCulture) ?? "");

    /// Asks the cloud unless the last answer is younger than this.
    public async Task FetchAsync(TimeSpan cacheTime)
    {
        var now = _cloud.Options.Time.GetUtcNow();
        if (_fetched is not null && now - _fetchTime < cacheTime)
            return;
        if (_cloud.IsOffline)
            throw new CloudException(CloudError.Network, "The configuration can't be reached.");
        _fetched = await _cloud.Run(static connection =>
        {
            Dictionary<string, string> values = [];
            using var command = connection.Command("SELECT key, value FROM configuration");
            using var reader = command.ExecuteReader();
            while (reader.Read())
                values[reader.GetString(0)] = reader.GetString(1);
            return values;
        });
        // Set only after success, so a failed call leaves the earlier answer and its age
        // untouched.
        _fetchTime = now;
    }

    /// Puts what was fetched in force. False if that changed nothing.
    public Task<bool> ActivateAsync()
    {
        // The counts catch removed keys, which Except misses: with a=1 and b=2 active and only a=1
        // fetched, Except is empty, but 1 differs from 2.
        if (_fetched is null || _fetched.Count == _active.Count && !_fetched.Except(_active).Any())
            return Task.FromResult(false);
        var json = JsonNode.Object();
        foreach (var (key, value) in _fetched)
            json[key] = value;
        // Written before the swap, so if writing throws, the old values stay in force.
        DeviceFile.Write(_cloud.Options.DeviceFolder, ActiveFile, json.ToJson());
        _active = _fetched;
        return Task.FromResult(true);
    }

    /// <summary>
    /// An active empty text still hides the default, since only null falls through.
    /// </summary>
    public string GetText(string key) => _active.GetValueOrDefault(key) ?? _defaults.GetValueOrDefault(key) ?? "";

    public byte[] GetBytes(string key) => Encoding.UTF8.GetBytes(GetText(key));

    /// <summary>
    /// Cuts off the fraction: "2.9" gives 2, and text that is no number gives 0.
    /// </summary>
    public long GetLong(string key) => (long)GetDouble(key);

    public double GetDouble(string key) =>
        double.TryParse(GetText(key), NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : 0;

    public bool GetBool(string key) => GetText(key).ToLowerInvariant() is "1" or "true" or "t" or "yes" or "y" or "on";

    public ConfigurationSource GetSource(string key) =>
        _active.ContainsKey(key) ? ConfigurationSource.Remote
        : _defaults.ContainsKey(key) ? ConfigurationSource.Default
        : ConfigurationSource.None;

    /// In ordinal order; no prefix is all keys.
    public IReadOnlyList<string> GetKeys(string? prefix = null) =>
    [
        .. _active.Keys.Union(_defaults.Keys).Where(k => prefix is null || k.StartsWith(prefix, StringComparison.Ordinal))
            .Order(StringComparer.Ordinal),
    ];

    /// For operators and tests: another value from now on, told to all devices.
    public Task PublishAsync(string key, string? value) => _cloud.Run(connection =>
    {
        // Without its row the key falls back to its default after the next activation.
        if (value is null)
            connection.Run("DELETE FROM configuration WHERE key = $1", key);
        else
            connection.Run("INSERT OR REPLACE INTO configuration VALUES ($1, $2)", key, value);
        _cloud.Messaging.Send(connection, "velmora_system", null, new Dictionary<string, string> { ["remote_config_state"] = "stale" });
        return true;
    });

    /// A new cloud begins with the values of the content folder.
    private void Seed(SqliteConnection connection)
    {
        var file = Path.Combine(_cloud.Options.ContentFolder ?? "", "configuration.json");
        if (!File.Exists(file))
            return;
        // Runs at each construction, but existing keys keep their values, so published ones aren't
        // overwritten.
        foreach (var (key, value) in Read(JsonNode.Parse(File.ReadAllBytes(file))))
            connection.Run("INSERT OR IGNORE INTO configuration VALUES ($1, $2)", key, value);
    }

    /// Members that are no texts keep their JSON form.
    private static Dictionary<string, string> Read(JsonNode json) =>
        json.Members.ToDictionary(m => m.Key, m => m.Value.Kind is JsonKind.Object or JsonKind.Array ? m.Value.ToJson() : m.Value.AsText);
}
