using Modules.Init;
using Orvo.Remoting;
using Orvo.Remoting.Storage;

namespace Orvo.Tests.Assets;

public sealed class ProviderTests : ContentTest
{
    private readonly FixedConfig _config = [];

    private OfflineAssetProviderObject Pages(EmbeddedAssetPriority priority) => new()
    {
        Name = "Pages", UriPrefix = ContentAddress, EmbeddedTextPriority = priority,
        EmbeddedTextAssets =
        [
            new("a.json", null), new("a.json", static () => """{"from":"package"}"""),
            new("broken.json", static () => "{"),
        ],
    };

    protected override void AddServices() => ServiceManager.AddRecipe<IRemoteConfig>(() => _config);

    [Fact]
    public void UsesEmbeddedContentInsteadOrAsAFallback()
    {
        Serve("a.json", """{"from":"network"}""");
        var (instead, fallback) = (Pages(EmbeddedAssetPriority.Override), Pages(EmbeddedAssetPriority.Fallback));
        Assert.Equal("package", Wait(instead.Json("a.json?v=2#top"))["from"].AsText);
        Assert.Empty(Statuses);
        Assert.IsType<FormatException>(WaitForError(instead.Json("broken.json")));
        Assert.Equal("network", Wait(fallback.Json("a.json"))["from"].AsText);

        Cloud.SimulatesOffline = true;
        Assert.Equal("package", Wait(fallback.Json("a.json?v=2"))["from"].AsText);
        Assert.IsType<AggregateException>(WaitForError(fallback.Text("none.json")));
    }

    [Theory]
    [InlineData("b", """{"a":"c"}""", """{"a":"d"}""")]
    [InlineData("b", "[1]", "plain text")]
    [InlineData("a", "{broken", "")]
    public void RewritesPathsByRemoteConfiguration(string expected, string first, string last)
    {
        foreach (var name in new[] { "a", "b", "c", "d" })
            Serve(name, name);
        _config["paths_2"] = """{"a":"b"}""";
        _config["other"] = """{"a":"c"}""";
        // Later ones are ignored. An unreadable one counts only if it comes first.
        _config[first.StartsWith("{\"") ? "paths_3" : "paths_1"] = first;
        _config["paths_4"] = last;
        RemoteConfigurableAssetMiddleware pages = new()
        {
            Assets = new OfflineAssetProviderObject { Name = "Pages", UriPrefix = ContentAddress },
            RewriteOptionKeyPrefix = "paths_",
        };
        Assert.Equal(expected, Wait(pages.Text("a")));
        Assert.Equal("d", Wait(pages.Text("d")));
    }

    [Fact]
    public void FindsChordsAndStrumsByName()
    {
        ChordInfoProvider chords = new(new ChordInfo("c", "small", null), new ChordInfo("C", "large", null));
        Assert.Equal(("large", default), (chords.GetChordInfo("C").videoUrl, chords.GetChordInfo("Cm7")));
        StrumTutorialProvider strums = new(
            new StrumInfo("ddu", "First", "a.avi"), new StrumInfo("DDU", "Second", "b.avi"));
        Assert.Equal("First", strums.StrumInfoFromStrumId("DDU")?.title);
        Assert.Equal("Second", strums.StrumInfoFromUrl("B.AVI")?.title);
        Assert.Null(strums.StrumInfoFromStrumId("d"));
    }
}
