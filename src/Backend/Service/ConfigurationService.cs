namespace Backend;

/// <summary>Answers calls that read or publish configuration values, and takes over new ones from the content
/// folder.</summary>
internal sealed class ConfigurationService
{
    /// <summary>The topic by which devices are told that the configuration has changed.</summary>
    private const string SystemTopic = "velmora_system";

    public ConfigurationService(CloudCore cloud)
    {
        ConfigurationStore store = new(cloud.Store);
        if (cloud.Options.ContentFolder is { } content &&
            ConfigurationStore.ReadFile(Path.Combine(content, ConfigurationStore.FileName)) is { } seeds)
        {
            cloud.Commit(() => store.Seed(seeds) ? NotifyDevices() : null);
        }

        cloud.Calls.Add("configuration/read", (_, _) => TextMap.ToJson(store.Read()));
        cloud.Calls.Add("configuration/publish", (caller, call) =>
        {
            caller.RequireOperator();
            return cloud.Commit(() =>
            {
                store.Set(call.GetText("key"), call["value"] as string);
                return NotifyDevices();
            });
        });

        object? NotifyDevices() => cloud.Messages.Send(
            SystemTopic, new(null, null, new Dictionary<string, string> { ["remote_config_state"] = "stale" }));
    }
}
