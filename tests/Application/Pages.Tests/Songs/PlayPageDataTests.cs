/*
 * Checks how PlayPageData reads the address of the songs page and writes it again, including the
 * mode of the search panel that follows from it.
 */
using Tirro.Model;

namespace Pages.Tests;

public sealed class PlayPageDataTests
{
    /// <summary>
    /// The parameters are listed in the order in which they are written. Repeated chords and empty
    /// values such as "q=" and "tag=" must survive. Case is ignored because "true" may come back as
    /// "True".
    /// </summary>
    [Theory]
    [InlineData("?q=let+it&sort=relevance&vocalsfilter=all&m=minimized")]
    [InlineData("?chord=F%23m&chord=C&q=&showHidden=true&isChordExclusive=true&preferExtended=True&sort=artist"
        + "&sortReverse=True&vocalsfilter=novocalsonly&m=minimized&tag=rock&tag=&songs=1+2+3")]
    [InlineData("rock.json?sort=recentlyadded&vocalsfilter=all&m=minimized")]
    [InlineData("?sort=relevance&vocalsfilter=all&m=hidden")]
    public void ConvertsToAnAddressAndBack(string url) =>
        Assert.Equal(url, PlayPageData.ToUrl(PlayPageData.FromUrl(url)), ignoreCase: true);

    /// <summary>
    /// A q parameter, even an empty one, or a genre in the path shows the bar, and q outweighs
    /// "m=hidden".
    /// </summary>
    [Theory]
    [InlineData("", SearchPanelMode.Hidden)]
    [InlineData("?m=hidden", SearchPanelMode.Hidden)]
    [InlineData("?m=MINIMIZED", SearchPanelMode.Minimized)]
    [InlineData("?q=&m=hidden", SearchPanelMode.Minimized)]
    [InlineData("Rock", SearchPanelMode.Minimized)]
    public void ShowsTheSearchBarForASearch(string url, SearchPanelMode mode) =>
        Assert.Equal(mode, PlayPageData.FromUrl(url).SearchPanelMode);

    [Fact]
    public void UsesDefaultsForUnknownModes()
    {
        // Neither value may make reading fail: the result is Relevance and VocalsOnly.
        var page = PlayPageData.FromUrl("?sort=loudest&vocalsfilter=1");
        Assert.Equal((SortingMode.Relevance, VocalsMode.VocalsOnly), (page.SortingMode, page.VocalsMode));
    }
}
