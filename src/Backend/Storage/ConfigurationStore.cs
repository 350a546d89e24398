namespace Backend;

/// <summary>The table of published configuration values. Beside each one stands its seed: the value that the content
/// folder had at the last start.</summary>
internal sealed class ConfigurationStore
{
    /// <summary>The name of the file with the values, in the content folder and in the device's.</summary>
    public const string FileName = "configuration.json";

    private readonly CloudStore _store;

    public ConfigurationStore(CloudStore store)
    {
        _store = store;
        store.Execute("""
            CREATE TABLE IF NOT EXISTS configuration (key TEXT PRIMARY KEY, value TEXT, seed TEXT) WITHOUT ROWID
            """);
    }

    /// <summary>Reads a JSON file of keys and values. Lists and objects stay JSON texts. Returns null if the file is
    /// missing or broken.</summary>
    public static Dictionary<string, string>? ReadFile(string path)
    {
        try
        {
            return File.Exists(path)
                ? JsonNode.Parse(File.ReadAllBytes(path)).Members.ToDictionary(
                    static m => m.Key,
                    static m => m.Value.Kind is JsonKind.Object or JsonKind.Array ? m.Value.ToJson() : m.Value.AsText)
                : null;
        }
        catch (Exception error) when (error is FormatException or IOException)
        {
            Log.Error($"[Cloud] \"{path}\" can't be read: {error.Message}");
            return null;
        }
    }

    public Dictionary<string, string> Read() => Read("SELECT key, value FROM configuration WHERE value IS NOT NULL");

    public void Set(string key, string? value) => _store.Execute(
        "INSERT INTO configuration (key, value) VALUES ($1, $2) ON CONFLICT (key) DO UPDATE SET value = $2",
        key, value);

    /// <summary>Takes over the values that have changed in the content folder since the last start. All others keep
    /// what operators have published. Returns false if none has changed.</summary>
    public bool Seed(Dictionary<string, string> seeds)
    {
        var previous = Read("SELECT key, seed FROM configuration WHERE seed IS NOT NULL");
        foreach (var key in previous.Keys.Except(seeds.Keys))
            _store.Execute("DELETE FROM configuration WHERE key = $1", key);
        foreach (var (key, seed) in seeds.Except(previous))
        {
            _store.Execute(
                "INSERT INTO configuration VALUES ($1, $2, $2) ON CONFLICT (key) DO UPDATE SET value = $2, seed = $2",
                key, seed);
        }

        return previous.Count != seeds.Count || seeds.Except(previous).Any();
    }

    private Dictionary<string, string> Read(string sql) =>
        _store.Query(sql, static row => (row.GetString(0), row.GetString(1))).ToDictionary();
}
