/*
 * Leaves the page of a song in many ways, such as the tuner, a search, the results, a back gesture
 * or another device, and checks what is kept on return: position, tempo, the paused state and the
 * history of pages. A returning page may have to load its song again, so tests wait for HasSong
 * before they look at Transport or Player. A song that is returned to stays paused until "Play" is
 * clicked. Several tests hold the pointer down while pages change, since that is where loading,
 * sliding and input overlap.
 */
using Modules.Audio;
using Modules.Init;
using Ostra.Cloud.Firebase;
using Tirro.Model;
using Tirro.PlayAlong;
using Tirro.Shell;

namespace Playing.Tests;

/// <summary>Leaves a song, and comes back to it.</summary>
public sealed class LeavingASongTests : SongPageTest
{
    [Fact]
    public void ASongContinuesWhereItWasAfterTuning()
    {
        Open();
        Play();
        // Clicks near the left end of the slider, which gives a tempo of 62. Finding 62 again
        // later shows that the learner's choice was kept.
        Host.Click(Host.Find("Tempo bar").GetBelow<Slider>()!.Rect.WorldCorners()[0] + new Vector2(2, 20));
        Host.PlayUntil(Transport, 2.2f);
        var played = Player.SongTransport.PlayedShare;
        Host.Click(Host.Find("Place of tuner").Rect.WorldMiddle);
        Host.Step(60);
        Assert.StartsWith("tune/", RouterSingleton.CurrentUrl);
        RouterSingleton.GoBack();
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        Assert.Equal((false, 62), (Transport.Transporting, Transport.Tempo));
        // The song may play on a little before the page is left, but must not start again from 0.
        Assert.InRange(Transport.Position, 2.2f, 2.7f);
        Assert.Equal(played, Player.SongTransport.PlayedShare);
        Host.Click("Play");
        Host.Step(20);
        Assert.True(Transport.Transporting);
        // The kept position belongs to the song that was left, so another one begins at 0.
        RouterSingleton.PushUrl("karaoke/102/player/");
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Assert.Equal(0, Transport.Position, 0.01f);
    }

    /// <summary>
    /// The address of a lesson leads to a song as well, and has to find the kept position in the
    /// same way.
    /// </summary>
    [Theory]
    [InlineData(Address)]
    [InlineData("lesson/5-5?collection=module_2_5&lesson_number=5&module_number=5")]
    public void ASongContinuesWhereItWasAfterASearchForItsArtist(string address)
    {
        AudioRouting.IsWearingHeadphones = true;
        Open(address);
        Play();
        Host.PlayUntil(Transport, 2.2f);
        Host.Click("three-dots");
        Host.WaitFor("More songs by Tirro");
        Host.Step(60);
        Host.Click("More songs by Tirro");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("play/"));
        Host.Step(60);
        RouterSingleton.GoBack();
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        Assert.InRange(Transport.Position, 2.2f, 2.7f);
        Host.Click("Play");
        Host.Step(20);
        // The third chord is nearly over, and isn't counted.
        Assert.InRange(Player.Follower.Tracker.CurrentChordDatapoint.totalChords.Sum(), 2, 3);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void PausesTheSongWhenAnotherDeviceTakesOver(bool isFirstSong)
    {
        // In a first song, a hint of the tutorial is on the screen instead of a running song, and
        // has to disappear too.
        Open(isFirstSong: isFirstSong);
        if (isFirstSong)
        {
            Host.WaitFor("I'm wearing headphones");
            Host.Click("I'm wearing headphones");
            Host.StepUntil(() => IsShown("Follow the blue"));
        }
        else
        {
            Play();
        }

        TirroLogic.Instance!.LoginOnAnotherDevice.Raise();
        Host.StepUntil(() => IsShown("You have played on another device since"));
        Assert.False(Transport.Transporting || IsShown("Follow the blue"));

        // Counts active labels alone, so that a hint which is hidden but still in the scene isn't
        // taken for shown.
        bool IsShown(string text) =>
            Host.Stage.Scenes.FindAll<TextLabel>().Any(label => label.Object.ActiveInTree && label.Text == text);
    }

    [Fact]
    public void TakingOverFromAnotherDeviceKeepsTheSong()
    {
        Open();
        Host.StepUntil(() => HasSong);
        var before = CoreModelLocator.CoreModel.Value.TirrookeData;
        var owner = ServiceManager.GetInstance<FirebaseUserProfile>()!.Value!.Child("owner");
        // Names another owner in the user's profile, as if a tablet had taken over.
        Wait(owner.SetRawJsonValueAsync("""{"deviceName":"Tablet","owner":"other"}"""));
        Host.WaitFor("Go on here");
        // The profile must be seen to unload first. Otherwise the wait after the click could be
        // met by the old state, and the comparison would prove nothing.
        Host.StepUntil(static () => !CoreModelLocator.CoreModel.Value.ProfileLoaded);
        Host.Step(40);
        Host.Click("Go on here");
        Host.StepUntil(static () => CoreModelLocator.CoreModel.Value.ProfileLoaded);
        var after = CoreModelLocator.CoreModel.Value.TirrookeData;
        // The profile has been loaded anew, yet song and route must be those from before.
        Assert.Equal(
            ("101", before.songInformation, before.route), (after.currentSongId, after.songInformation, after.route));
    }

    /// <summary>The page is still sliding out when the learner returns.</summary>
    [Fact]
    public void ReturningWhileTheSongClosesOpensItAgain()
    {
        Open();
        Play();
        Host.PlayUntil(Transport, 0.5f);
        RouterSingleton.PushUrl("home/");
        Host.Step(5);
        Assert.False(Transport.Transporting);
        RouterSingleton.GoBack();
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        // The song is open again, but waits for the learner instead of playing on.
        Assert.Equal((true, false), (Player.States.IsPausing, Transport.Transporting));
        Host.Click("Play");
        Host.StepQuicklyUntil(() => Transport.Transporting);
    }

    /// <summary>The page is still sliding out, or lies below the popup, when the learner lets go.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ReleasingThePositionSliderOfALeftSongKeepsItPaused(bool isOtherDevice)
    {
        Open();
        Play();
        // Keeps the transport of this song, so that the last check is about the song that was
        // left.
        var song = Transport;
        var slider = Host.Find("Position").GetBelow<Slider>()!.Rect.WorldMiddle;
        // The slider is still held when the song is left, and its release must not set the song
        // going.
        Host.Press(slider);
        Host.Step(5);
        if (isOtherDevice)
            TirroLogic.Instance!.LoginOnAnotherDevice.Raise();
        else
            Host.PressKey(Key.Escape);
        Host.Step(3);
        Host.Release(slider);
        Host.Step();
        Assert.Equal((true, false), (Player.States.IsPausing, song.Transporting));
    }

    [Fact]
    public void BackFromASongReturnsToTheSongs()
    {
        Open("play/");
        Host.WaitFor("Amazing Grace");
        Host.Step(30);
        Host.Click("Amazing Grace");
        Host.Step(60);
        Play();
        Player.Navigation.Route(ResultScreenView.UrlOf("102"));
        Host.Step(60);
        Assert.Equal("karaoke/102/results/", RouterSingleton.CurrentUrl);
        // Slowly enough that the song is loaded before its page has slid in.
        Host.Press(new(3, 500));
        // Drags from the left edge without letting go, which brings in the page below the results.
        for (var x = 50; x <= 350; x += 50)
            Host.MoveTo(new(x, 500));
        // The song loads while the pointer is still down, and its content is remembered. The same
        // instance after the release shows that finishing the gesture doesn't load it a second
        // time.
        Host.StepUntil(() => HasSong);
        var song = Player.Content;
        Host.Release(new(350, 500));
        Host.Step(60);
        Assert.Equal("102", song?.SongId);
        Assert.Same(song, Player.Content);
        // One step back from the song is enough to reach the list, so the results left no entry
        // behind.
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.Equal("play/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void ClosingAPlaylistSongSkipsTheSongsBeforeIt()
    {
        Open("play/");
        // Puts the playlist straight into the model, which spares the test from creating it
        // through the pages.
        CoreModelLocator.CoreModel.CursorMySongs().Swap(static songs => songs with
        {
            Playlists = songs.Playlists.Assoc("mine", new("Mine", default, null, ["101", "102", "103"])),
        });
        Host.Step();
        RouterSingleton.PushUrl("karaoke/101/player/?index=0&playlist=mine");
        AwaitSong("101");
        Host.Click("next");
        AwaitSong("102");
        // The second song has replaced the first in the history instead of being added to it.
        Assert.Equal("play/", RouterSingleton.PreviousUrl);
        Player.Navigation.Route(ResultScreenView.UrlOf("102"));
        Host.WaitFor("Next song");
        Host.Step(30);
        Host.Click("Next song");
        AwaitSong("103");
        Host.Click("close");
        Host.Step(60);
        // The latest page comes first. None of the three songs is left in the history.
        Assert.Equal(["play/", "home/"], RouterSingleton.Bookmark);

        void AwaitSong(string song)
        {
            // The song before may still satisfy HasSong, so its id is compared as well.
            Host.StepUntil(() => HasSong && Player.Content?.SongId == song);
            Host.Step(30);
        }
    }

    /// <summary>The lesson's address redirects to the song, and must not become a second entry in the
    /// history.</summary>
    [Fact]
    public void ViewingResultsAddsNoSecondSongToTheHistory()
    {
        Open("learn/module_2_5.json");
        RouterSingleton.PushUrl("lesson/5-5?collection=module_2_5&lesson_number=5&module_number=5");
        Host.StepUntil(() => HasSong);
        Player.Navigation.Route(ResultScreenView.UrlOf("101"));
        Host.Step(60);
        RouterSingleton.GoBack();
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        // A single exit must lead back to the lessons, which it wouldn't if the song were in the
        // history twice.
        TirrookeView.OnExitPressed();
        Host.Step(60);
        Assert.Equal("learn/module_2_5.json", RouterSingleton.CurrentUrl);
    }

    /// <summary>
    /// "back" returns to the end of the song that was played, and "Play again" to a song that
    /// starts over.
    /// </summary>
    [Theory]
    [InlineData("back", true)]
    [InlineData("Play again", false)]
    public void ReturningFromTheResultsShowsTheEndScreenAgain(string button, bool isAtEnd)
    {
        AudioRouting.IsWearingHeadphones = true;
        Open("learn/module_2_5.json");
        RouterSingleton.PushUrl("lesson/5-5?collection=module_2_5&lesson_number=5&module_number=5");
        Play();
        // Picks the slowest tempo, so that the check for 62 shows that both ways back keep it.
        Host.Click(Host.Find("Tempo bar").GetBelow<Slider>()!.Rect.WorldCorners()[0] + new Vector2(2, 20));
        Host.PlayUntil(Transport, 1.1f);
        Host.SkimSong();
        Host.WaitFor("Getting there");
        Host.WaitFor("Whatever you choose, you can go on from here.");
        Host.Step(60);
        Host.Click("Getting there");
        Host.WaitFor("More results");
        Host.Step(60);
        Host.Click("More results");
        Host.Step(60);
        Host.Click(button);
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Host.Step(60);
        Assert.Equal((isAtEnd, 62), (Player.Ending.EndScreen.Object.ActiveInTree, Transport.Tempo));
        Assert.Equal(isAtEnd, !Transport.Counting);
        // The learner has already answered with "Getting there", and isn't asked again.
        Assert.False(Player.Ending.SelfAssessment.Object.ActiveInTree);
        // The end screen has a button of its own for leaving; without it, the song's page is
        // closed. Both lead to the lessons.
        Host.Click(isAtEnd ? "Leave" : "close");
        Host.Step(60);
        Assert.Equal("learn/module_2_5.json", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void CancellingABackGestureClosesTheQuestionOfTheSong()
    {
        Open("karaoke/102/player/");
        Host.StepUntil(() => HasSong);
        Player.Navigation.Route(ResultScreenView.UrlOf("102"));
        Host.Step(60);
        // The song was opened with consent. Without it, the page that the gesture uncovers asks a
        // question in a popup, although the learner hasn't arrived yet.
        Host.Stage.MicrophoneConsent.IsGiven = false;
        Host.Press(new(3, 500));
        for (var x = 50; x <= 350; x += 50)
            Host.MoveTo(new(x, 500));
        Host.StepUntil(static () => PopupManager.Instance!.IsPopupOpen);
        // Moves the pointer back to the edge before the release, which cancels the gesture. The
        // popup must go with the page that asked.
        for (var x = 350; x >= 10; x -= 10)
            Host.MoveTo(new(x, 500));
        Host.Release(new(10, 500));
        Host.StepUntil(static () => !PopupManager.Instance!.IsPopupOpen);
        Assert.Equal("karaoke/102/results/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void AnUnknownSongShowsAnErrorAndCanBeClosed()
    {
        Open("karaoke/none/player/");
        Host.StepUntil(() =>
            Host.Stage.Scenes.Find("Error")?.Get<TextLabel>()?.Text == "This song isn't offered any more.");
        Host.Click("Back");
        Host.Step(60);
        // The song was opened directly, and home is the page below it.
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void OnlyASongThatLoadsLongOffersToCancel()
    {
        Open("play/");
        // This task is never completed, so the song goes on loading for the whole test, and
        // cancelling has to work without an answer.
        TaskCompletionSource<HttpResponseMessage?> answer = new();
        Cloud.Web.Interceptor = _ => answer.Task;
        RouterSingleton.PushUrl("karaoke/102/player/");
        Host.Step(50);
        // After 50 steps it is still too early for the button, so a song that loads quickly
        // doesn't show it.
        Assert.Null(Host.Stage.Scenes.Find("Cancel"));
        Host.Click("Cancel");
        Host.Step(60);
        Assert.Equal("play/", RouterSingleton.CurrentUrl);
    }
}
