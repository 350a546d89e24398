/*
 * Fills a results page for one song with a summary of its latest plays, then advice and a weekly
 * card for each chord. Build puts the component into the column, so its Object is the list that
 * Show clears and refills, while the three buttons stand outside that list. Opened stores the song
 * id, and both it and EnableStep lead to Show, which gives up if the id changed while it waited.
 * Show also has OfferNext choose the visible buttons and the address that PlayNext uses.
 */
using Modules.Content.Music;
using Modules.Init;
using Tirro.Browser;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The last result in the song of its address, and how each of its chords gets on.</summary>
internal sealed class ResultScreen : Behaviour, IOpened
{
    private const float ButtonRoom = 100;

    /// <summary>
    /// OfferNext shows either _again alone or _repeat and _next side by side.
    /// </summary>
    private readonly SceneObject _again, _repeat, _next;
    private string _songId = "";
    /// <summary>
    /// Set by OfferNext on each Show; null means that no song follows.
    /// </summary>
    private string? _nextSong;

    private ResultScreen()
    {
        _again = Buttons.Primary("Play again", PlayAgain, Place.Bottom(Buttons.Height, 24, PageFrame.Margin), "replay");
        _repeat = Buttons.Secondary("Play again", PlayAgain, Half(0), "replay");
        _next = Buttons.Primary("Next song", PlayNext, Half(0.5f));
        // _again and _next can both have place 0, because OfferNext leaves only one of them
        // active. Place 1 lies 158 further left, which is a button's width of 150 and a gap of 8.
        foreach (var (button, place) in new[] { (_again, 0), (_repeat, 1), (_next, 0) })
            button.Add(Screens.Places(button.Rect, InTitle(place)));
    }

    public static PageEntry Entry { get; } = new("karaoke/results", "Your results", Build);

    public static string AddressOf(string songId) => $"karaoke/{songId}/results/";

    public void Opened(Url address)
    {
        _songId = address.GetQueryFirstParameter("id") ?? "";
        // An inactive page leaves the loading to EnableStep, which then finds the id stored here.
        // A page that is already active has to load the new song at once.
        if (ActiveAndEnabled)
            Show().LogErrors();
    }

    /// <summary>What was played meanwhile counts.</summary>
    protected override void EnableStep() => Show().LogErrors();

    private static SceneObject Build()
    {
        // Comes first, because the share handler and the three buttons below are taken from this
        // instance.
        ResultScreen results = new();
        return new("Results")
        {
            RectNode.Fill(), PageFrame.Ground(),
            PageFrame.Column(PageFrame.TitleHeight, ButtonRoom, 0, new SceneObject("Chords")
            {
                new VerticalGroup { Spacing = 12, ForceExpand = (true, false) }, results,
            }),
            PageFrame.TitleBar("Your results", RouterSingleton.GoBack).With(Buttons.Icon(
                "share", () => results.ShareSong().LogErrors(),
                Place.Right(8, Buttons.IconSize, Buttons.IconSize), "text-primary")),
            results._again, results._repeat, results._next,
        };
    }

    private static RectNode Half(float from)
    {
        RectNode place = new() { AnchorMin = new(from, 0), AnchorMax = new(from + 0.5f, 0) };
        // The inner edges keep 6 each, so the two buttons stand 12 apart, while the outer edges
        // keep the page margin.
        var (left, right) = from == 0 ? (PageFrame.Margin, 6f) : (6f, PageFrame.Margin);
        place.SetOffsets(new(left, 24), new(-right, 24 + Buttons.Height));
        return place;
    }

    /// <summary>A wide page has them beside its title, from the right.</summary>
    private static RectNode InTitle(int place) => new()
    {
        Anchor = Vector2.One, Pivot = Vector2.One, Position = new(-60 - place * 158, -8),
        SizeDelta = new(150, Buttons.CardHeight),
    };

    private async Task Show()
    {
        var id = _songId;
        var music = await ServiceManager.DependOn<IMusicContentService>(typeof(ResultScreen));
        // Compares with the id copied before the wait, so a late run can't put one song's results
        // on another's page. Nothing below awaits, so a run clears and fills the list in one go,
        // and two runs for the same song leave one set of cards.
        if (!Exists || id != _songId)
            return;
        // Walks a copy, since destroying a child may change the collection during the loop.
        foreach (var child in Object.Children.ToList())
            child.Destroy();
        var learner = CoreModelLocator.CoreModel.Value;
        OfferNext(id, learner.MySongs, music);
        var history = learner.ChordHistory;
        Object.Add(ResultSummary.Build([.. history.HistoryDatapoints.Where(played => played.songId == id)
            .OrderByDescending(static played => played.timeStamp).Take(2)]));
        // A song that isn't offered still gets its summary and buttons, but no guide, cards or
        // event.
        if (!music.IsOffered(id))
            return;
        // Read once, so that the weeks of each chord are counted back from the same moment.
        var now = Stage.Running.Clock.UtcNow.UtcDateTime;
        var chords = music.MusicAttributesForSong(music.SongForId(id)).Chords
            .Select(chord => (Name: chord, Weeks: ChordWeeks.Of(history, chord, now))).ToList();
        // Sent whenever Show gets this far, so returning to the page sends it again.
        ResultScreenAnalytics.OnResultScreenChordEvent(string.Join(',', chords.Select(static chord => chord.Name)), id);
        Object.Add(new SceneObject("Guide") { Parts.Label(ChordAdvice.ForWeeks(chords), "Body 2") });
        foreach (var (chord, weeks) in chords)
            Object.Add(ChordResultCardWeekly.Build(chord, weeks));
    }

    /// <summary>Back to the song as it was opened, in its playlist or its lesson, if that is where the learner has come
    /// from. From a lesson nothing but its own song leads here. Nobody comes back to results that they have played on
    /// from.</summary>
    private void PlayAgain()
    {
        LeftSong.Forget();
        // Compared as a prefix, so the song's address still matches with a query behind it. Going
        // back then keeps that query, such as the playlist, which the plain address would lose.
        var song = $"karaoke/{_songId}/player/";
        if (RouterSingleton.PlaceBehind is { } behind && (behind.StartsWith(song) || behind.StartsWith("lesson/")))
            RouterSingleton.GoBack();
        else
            RouterSingleton.GoOn(song);
    }

    /// <summary>Whoever plays a playlist goes on with it.</summary>
    private void OfferNext(string id, MySongData songs, IMusicContentService music)
    {
        // The playlist is known only from the query of the page behind, so without such a page
        // there is no playlist name to look up.
        var behind = RouterSingleton.PlaceBehind ?? "";
        var playlist = SongPlaylist.Of(Url.Parse(behind).GetQueryFirstParameter("playlist"), songs, music);
        _nextSong = playlist.AddressAt(playlist.IndexOf(id) + 1, behind);
        _again.Active = _nextSong is null;
        _repeat.Active = _next.Active = _nextSong is not null;
    }

    private void PlayNext()
    {
        if (_nextSong is not null)
            RouterSingleton.GoOn(_nextSong);
    }

    private async Task ShareSong()
    {
        var music = await ServiceManager.DependOn<IMusicContentService>(typeof(ResultScreen));
        if (music.IsOffered(_songId))
            await SongContextMenu.ShareSong(music.SongForId(_songId));
    }
}
