namespace Orvo.Tests.Ui;

public sealed class UrlTests
{
    [Theory]
    [InlineData("", "")]
    [InlineData("play/list#top?b=2&a=1&b=1", "play/list#top?a=1&b=1&b=2")]
    [InlineData("x/?t=hello+world%21&p=a%2Fb%u00e9", "x/?p=a%2fb%c3%a9&t=hello+world!")]
    [InlineData("x/?a=1?b=2", "x/?a=1")]
    [InlineData("x/?flag&a=1&amp;b=2&", "x/?=&=flag&a=1&b=2")]
    [InlineData("x/#?", "x/")]
    public void SortsTheParametersOfAnAddress(string text, string sorted) =>
        Assert.Equal(sorted, Url.Parse(text).ToString());

    [Fact]
    public void SplitsAnAddressIntoItsParts()
    {
        var url = Url.Parse("play/list#top?ID=1&id=2&flag");
        Assert.Equal(("play/list", "list", "top"), (url.Path, url.File, url.Anchor));
        Assert.Equal([("ID", "1"), ("ID", "2"), (null, "flag")], url.GetQueryParameters());
        Assert.False(url.QueryContains("id"));
        Assert.Equal("none", url.GetQueryFirstParameter("id", "none"));
        Assert.Equal(("", null, null), (Url.Parse("").Path, Url.Parse("").File, Url.Parse("").Query));
        Assert.Equal("", Url.Parse("?a=1").File);
    }

    [Fact]
    public void CopiesAreIndependent()
    {
        var url = Url.Parse("x/?type=a&b=1&type=c");
        var copy = url;
        copy.AddOrReplaceQueryParameter("type", "deeplink");
        copy.AddQueryParameter("b", "0");
        Assert.Equal([("b", "1"), ("b", "0"), ("type", "deeplink")], copy.GetQueryParameters());
        copy.AddOrReplaceQueryParameter("b", null);
        Assert.Equal("x/?type=deeplink", copy.ToString());
        Assert.Equal("x/?b=1&type=a&type=c", url.ToString());
    }
}
