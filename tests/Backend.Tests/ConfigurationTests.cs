/*
 * Checks how configuration values reach a device. Seed writes the shared content file, Open starts
 * a device, and Refresh fetches and activates, after which the getters show the new values.
 * Closing and reopening a device shows which values outlast it.
 */
namespace Backend.Tests;

public class ConfigurationTests : DevicesTest
{
    public ConfigurationTests() => Directory.CreateDirectory(Path.Combine(Folder, "content"));

    [Fact]
    public async Task AppliesPublishedValuesAfterFetchAndActivation()
    {
        Seed("""{"t3_a":"1","t3_map":{"x":[1]},"z":true}""");
        var (a, b) = (Open("a"), Open("b"));
        List<CloudMessage> heard = [];
        await b.Messaging.SubscribeAsync("velmora_system");
        b.Messaging.MessageReceived += heard.Add;
        var values = b.Configuration;
        values.SetDefaults([new("t3_b", 2.5)]);
        // Nothing has been fetched yet, so the seeded t3_a still reads as empty text, while the
        // default is there at once.
        Assert.Equal(("", 2.5), (values.GetText("t3_a"), values.GetDouble("t3_b")));
        Assert.True(await Refresh(values));
        Assert.Equal((1L, true), (values.GetLong("t3_a"), values.GetBool("z")));
        Assert.Equal("""{"x":[1]}""", values.GetText("t3_map"));
        // A map has no number or truth value, so it reads as 0 and false, like a missing key.
        Assert.Equal((0L, 0.0, false), (values.GetLong("t3_map"), values.GetDouble("none"), values.GetBool("t3_map")));
        Assert.Equal(["t3_a", "t3_b", "t3_map"], values.GetKeys("t3_"));
        Assert.Equal(
            [ConfigurationSource.Remote, ConfigurationSource.Default, ConfigurationSource.None],
            new[] { "t3_a", "t3_b", "none" }.Select(values.GetSource));

        await a.Configuration.PublishAsync("t3_a", "7");
        await Until(() => heard.Count == 1);
        Assert.Equal("stale", heard[0].Data["remote_config_state"]);
        // Values fetched moments ago are younger than twelve hours, so nothing new arrives to
        // activate, although 7 is published. Refresh allows no age and gets it.
        await values.FetchAsync(TimeSpan.FromHours(12));
        Assert.False(await values.ActivateAsync());
        Assert.True(await Refresh(values));
        Close(b);
        Assert.Equal("7", Open("b").Configuration.GetText("t3_a"));
    }

    [Fact]
    public async Task NewDefaultsDoNotReplacePublishedValues()
    {
        Seed("""{"a":"1","b":"1","c":"1"}""");
        var cloud = Open("a");
        await cloud.Configuration.PublishAsync("a", "published");
        Close(cloud);
        // The new seed changes b, drops c and adds d. Only a was published, so only a keeps its
        // value.
        Seed("""{"a":"1","b":"2","d":"2"}""");
        cloud = Open("a");
        await Refresh(cloud.Configuration);
        Assert.Equal(["a", "b", "d"], cloud.Configuration.GetKeys());
        Assert.Equal(["published", "2", "2"], cloud.Configuration.GetKeys().Select(cloud.Configuration.GetText));
    }

    [Fact]
    public async Task ADamagedFileKeepsTheStoredValues()
    {
        Seed("""{"a":"1"}""");
        var cloud = Open("a");
        await Refresh(cloud.Configuration);
        Close(cloud);
        Seed("{ broken");
        // The device's own file is emptied too, so the value cannot come from there.
        File.WriteAllText(Path.Combine(Folder, "a", "configuration.json"), "");
        cloud = Open("a");
        await Refresh(cloud.Configuration);
        Assert.Equal("1", cloud.Configuration.GetText("a"));
    }

    private static async Task<bool> Refresh(RemoteConfiguration configuration)
    {
        await configuration.FetchAsync(TimeSpan.Zero);
        return await configuration.ActivateAsync();
    }

    private void Seed(string json) => File.WriteAllText(Path.Combine(Folder, "content", "configuration.json"), json);
}
