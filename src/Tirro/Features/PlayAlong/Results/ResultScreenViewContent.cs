using Modules.Content.Music;
using Modules.Init;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows the last result of a song, and the progress of each of its chords.</summary>
internal sealed class ResultScreenViewContent : ResultScreenLink.Content
{
    private const float ButtonSpace = 100;

    private readonly SceneObject _playAgain;
    private readonly SceneObject _playAgainSecondary;
    private readonly SceneObject _next;
    private readonly SceneObject _chords = new("Chords")
    {
        new VerticalGroup { Spacing = 12, ForceExpand = (true, false) },
    };
    private string? _nextSongUrl;

    public ResultScreenViewContent()
    {
        _playAgain = Buttons.Primary("Play again", PlayAgain, BuildRectBelow(372), "replay");
        _playAgainSecondary = Buttons.Secondary("Play again", PlayAgain, BuildRectBelow(180, -96), "replay");
        _next = Buttons.Primary("Next song", PlayNext, BuildRectBelow(180, 96));
        foreach (var (button, indexFromRight) in new[] { (_playAgain, 0), (_playAgainSecondary, 1), (_next, 0) })
            button.Add(Responsive.Layouts(button.Rect, BuildRectInTitle(indexFromRight)));
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, PageFrame.Background(),
            PageFrame.Column(PageFrame.TitleHeight, ButtonSpace, 0, _chords),
            PageFrame.TitleBar("Your results", Close).With(Buttons.Icon(
                "share", () => ShareSong().LogErrors(), Anchored.Right(8, Buttons.IconSize, Buttons.IconSize),
                "text-primary")),
            BuildFooter(), _playAgain, _playAgainSecondary, _next,
        };
    }

    private string SongId => Value.SongId;

    public void Close() => SceneData.OnClose.Raise();

    protected override void ModelDidUpdate(ResultScreenViewModelData newValue)
    {
        base.ModelDidUpdate(newValue);
        Show(newValue).LogErrors();
    }

    /// <summary>Builds the background of the buttons, under which the list scrolls. A wide page hides it.</summary>
    private static SceneObject BuildFooter()
    {
        var rect = Anchored.Bottom(ButtonSpace - 16);
        return new("Footer")
        {
            rect, Responsive.Layouts(rect, Anchored.Hidden()), new PageFooter(),
            new RoundedImage { Colour = Theme.Colour("surface-page"), IsHitTestVisible = false },
            PageFrame.BottomFade(),
        };
    }

    private static RectNode BuildRectBelow(float width, float x = 0) => new()
    {
        Anchor = new(0.5f, 0), Pivot = new(0.5f, 0), Position = new(x, 24), SizeDelta = new(width, Buttons.Height),
    };

    /// <summary>Lays out a button in the title bar of a wide page. Index 0 is the rightmost.</summary>
    private static RectNode BuildRectInTitle(int indexFromRight) => new()
    {
        Anchor = Vector2.One, Pivot = Vector2.One, Position = new(-60 - indexFromRight * 158, -8),
        SizeDelta = new(150, Buttons.CardHeight),
    };

    private async Task Show(ResultScreenViewModelData played)
    {
        var (id, songs, history) = played;
        var music = await ServiceManager.DependOn<IMusicContentService>(typeof(ResultScreenViewContent));
        OfferNextSong(id, songs, music);
        await history.Prepare();
        // Another song may have been opened meanwhile.
        if (!Exists || !ReferenceEquals(played, Value))
            return;
        _chords.DestroyChildren();
        _chords.Add(ResultScreenHintCard.Build([.. history.HistoryDatapoints.Where(played => played.songId == id)
            .OrderByDescending(static played => played.timeStamp).Take(2)]));
        if (!music.IsOffered(id))
            return;
        var clock = Stage.Running.Clock;
        ChordResultDetail[] chords =
        [
            .. music.MusicAttributesForSong(music.SongForId(id)).Chords
                .Select(chord => ChordResultDetail.Of(history, chord, clock.UtcNow.UtcDateTime, clock.Zone)),
        ];
        SceneData.OnResultScreenChordEvent.Raise(string.Join(',', chords.Select(static chord => chord.Name)), id);
        var guide = Parts.Label(ChordAdvice.ExplainWeeks(chords), "Body 2");
        guide.BalancesLines = true;
        _chords.Add(new SceneObject("Guide") { guide });
        _chords.With(chords.Select(ChordResultCardWeekly.Build));
    }

    /// <summary>Plays the song again, in the tempo that the learner has chosen. If they have come from it or from its
    /// lesson, this goes back there; else the song replaces this page in the history.</summary>
    private void PlayAgain()
    {
        var song = ActivityUrl.GetPlayerUrl(SongId);
        SuspendedActivity.Update<SongCheckpoint>(song, static ended => ended.Restart());
        if (RouterSingleton.PreviousUrl is { } previousUrl
            && (previousUrl.StartsWith(song) || ActivityUrl.Parse(previousUrl).IsNamedLesson))
        {
            RouterSingleton.GoBack();
        }
        else
        {
            RouterSingleton.Redirect(song);
        }
    }

    /// <summary>Offers the next song, if the learner plays a playlist.</summary>
    private void OfferNextSong(string id, MySongData songs, IMusicContentService music)
    {
        var previousUrl = RouterSingleton.PreviousUrl ?? "";
        var playlist = SongPlaylist.Of(ActivityUrl.Parse(previousUrl).Playlist, songs, music);
        _nextSongUrl =
            playlist.UrlAt(playlist.FindNeighbours(id, previousUrl).Next, previousUrl, startsPlaying: true);
        _playAgain.Active = _nextSongUrl is null;
        _playAgainSecondary.Active = _next.Active = _nextSongUrl is not null;
    }

    private void PlayNext()
    {
        if (_nextSongUrl is not null)
            RouterSingleton.Redirect(_nextSongUrl);
    }

    private async Task ShareSong()
    {
        var id = SongId;
        var music = await ServiceManager.DependOn<IMusicContentService>(typeof(ResultScreenViewContent));
        if (music.IsOffered(id))
            await SongContextMenu.ShareSong(music.SongForId(id));
    }
}
