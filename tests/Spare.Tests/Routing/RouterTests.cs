/*
 * Runs addresses through a router tree built from a flat list of paths, and checks the page
 * reached, the text it receives and the history. Leaf and pattern routers write to one event list.
 * PushUrl is followed by Host.Step before that list is read, since the tests allow navigation a
 * frame to finish. The tree is reached through RouterSingleton, so the constructor must show it
 * before a test pushes an address.
 */
using Tirro.PlayAlong;
using Tirro.Shell;
using Tirro.Songs;

namespace Spare.Tests;

public sealed class RouterTests : StageTest
{
    private readonly List<string> _events = [];

    public RouterTests()
    {
        var router = RouterTree.Build(
        [
            new("karaoke/player", () => Leaf("player")), new("karaoke/strum", () => Leaf("strum")),
            new("karaoke", () => new KaraokeRouter()), new("home", () => Leaf("home")),
            new("play", () => Leaf("play")), new("song", () => Patterns(false)), new("songs", () => Patterns(true)),
        ]);
        Show(router.Object);
    }

    private DelegateRouter Leaf(string name) => new() { OnDispatch = { file => _events.Add($"{name} {file}") } };

    /// <summary>
    /// In a template, {0} is the whole match and {1} and {2} are groups. For "4" the second pattern
    /// matches by its last alternative, which leaves both groups empty and gives "/?id=". With all
    /// set, each matching pattern dispatches; otherwise the first match ends the search.
    /// </summary>
    private PatternRouter Patterns(bool all) => new()
    {
        DispatchMultiple = all,
        Patterns =
        [
            new("[0-9]+", "play/?id={0}") { Dispatch = { url => _events.Add($"number {url}") } },
            new("([a-z]+)/([0-9]+)|[0-9]", "{1}/?id={2}") { Dispatch = { url => _events.Add($"named {url}") } },
        ],
    };

    [Theory]
    [InlineData("karaoke/777/strum", "strum ?id=777")]
    [InlineData("karaoke/777/player/?autoplay=true", "player ?autoplay=true&id=777")]
    [InlineData("karaoke/777/player?autoplay=true", "player ?autoplay=true&id=777")]
    [InlineData("home/8-1", "home 8-1")]
    [InlineData("home/8-1/?bpm=60", "home 8-1?bpm=60")]
    [InlineData("song/42", "number play/?id=42")]
    [InlineData("song/folk/42", "named folk/?id=42")]
    [InlineData("songs/4", "number play/?id=4", "named /?id=")]
    [InlineData("song/42/x")]
    [InlineData("karaoke/777")]
    public void RoutesAnAddressToItsPage(string address, params string[] expected)
    {
        var pass = RouterSingleton.PushUrl(address);
        Host.Step();
        Assert.Equal(expected, _events);
        Assert.Equal(expected.Length > 0, pass.IsResolved);
        Assert.Equal(address.StartsWith('k') ? "777" : "", TirrookeTabView.CurrentSongId);
    }

    [Fact]
    public void ClosingAFlowRestoresTheHistory()
    {
        BookmarkRoute flow = new();
        RouterSingleton.SetHistory(["play/", "home/"], false);
        flow.SetBookmark();
        RouterSingleton.PushUrl("karaoke/1/player/");
        // A second bookmark must not replace the first, or Close would return to the player
        // instead of the earlier history.
        flow.SetBookmark();
        flow.Close();
        // Closing again has no effect: the events show a single return to "play".
        flow.Close();
        Host.Step();
        Assert.Equal(["play/", "home/"], RouterSingleton.Bookmark);
        Assert.Equal(["play ", "player ?id=1", "play "], _events);
    }
}
