using Orvo.Config;
using Orvo.Remoting.Config;

namespace Spare.Tests;

public sealed class OptionTests : StageTest
{
    [Theory]
    [InlineData("key", "far", "far")]
    [InlineData("key", "", "near")]
    [InlineData("other", "far", "near")]
    public void ARemoteValueReplacesTheLocalOne(string key, string value, string expected)
    {
        RemoteConfigInspectorOption option = new("key", "near", null, false);
        option.ApplyValues(new FixedConfig { [key] = value });
        Assert.Equal(expected, option.LocalValue);
    }

    [Fact]
    public void ReadsTypedConstantsFromAFile()
    {
        var folder = Directory.CreateDirectory(Path.Combine(Host.Folders.Content, "Config", "Android"));
        File.WriteAllText(
            Path.Combine(folder.FullName, "constants.json"), """{"strings": 4, "name": "uke", "share": 0.5}""");
        var loading = Constants.Begin("constants.json");
        Host.WaitUntil(() => !loading.IsPending);
        Assert.Equal(
            (4, "uke", 0.5f),
            (Constants.Get<int>("strings"), Constants.Get<string>("name"), Constants.Get<float>("share")));
        var error = Assert.ThrowsAny<Exception>(() => Constants.Get<int>("frets"));
        Assert.Contains("The JSON doesn't contain key 'frets'", error.Message);
    }
}
