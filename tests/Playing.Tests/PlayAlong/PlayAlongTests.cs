/*
 * Plays songs in the whole application the way a learner does, by clicks, keys, drags and links,
 * and checks transport, address and stored model afterwards. Most tests call Open, which prepares
 * consent and tutorial state, and then Play, which waits for the song and returns once it is
 * running. Loading takes an unknown number of frames, so the tests wait on HasSong or IsLoading
 * before they touch the transport. Positions are counted in bars, and the fixed steps in between
 * leave time for pages and questions to move in or out.
 */
using Modules.Audio;
using Modules.Content.Music;
using Orvo.Core;
using Orvo.UI;
using Tirro.Model;
using Tirro.PlayAlong;
using Tirro.Shell;

namespace Playing.Tests.PlayAlong;

/// A song of the application on its page, in the hands of a learner.
public sealed class PlayAlongTests : ApplicationTest
{
    private const string Address = "karaoke/101/player/";

    /// <summary>
    /// Looked up anew at each use, because moving to another address can replace the page.
    /// </summary>
    private TirrookeViewContent Player => Host.Stage.Scenes.Find<TirrookeViewContent>()!;

    private ITransportControl Transport => Player.TransportControl!;

    /// <summary>
    /// False while there is no page, no transport or a transport that still loads.
    /// </summary>
    private bool HasSong => Host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.IsLoading: false };

    private void Open(string address = Address, bool isFirstSong = false)
    {
        // Consent is given and the tutorial counts as seen unless a test asks otherwise, so that
        // neither stands in front of the Play button.
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open(address, model => model with
        {
            TirrookeData = model.TirrookeData with { TutorialShown = !isFirstSong },
        });
    }

    private void Play()
    {
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        Host.Click("Play");
        // Beats are counted in after the click, and the transport runs only when they are over.
        Host.StepUntil(() => Transport.Transporting);
    }

    [Fact]
    public void TheLearnerPlaysPausesAndJumps()
    {
        Open();
        Play();
        Assert.True(Host.IsKeptAwake);
        Assert.Equal("101", CoreModelLocator.CoreModel.Value.MySongs.RecentlyPlayed.First());
        Host.PlayUntil(Transport, 1.5f);
        Assert.Equal((2, 0), Player.Follower.Rows.ActiveChord);
        Host.Click("Play");
        Host.Step(5);
        var place = Transport.Position;
        Host.Step(30);
        Assert.Equal(place, Transport.Position);
        Host.Key(Key.Right);
        Host.Step(10);
        // Ten seconds at 88 beats a minute.
        Assert.Equal(place + 10 * 88 / 240f, Transport.Position, 0.05f);
        Assert.False(Transport.Transporting);
        Host.Key(Key.Space);
        Host.Step(10);
        Assert.True(Transport.Transporting);
        Host.Key(Key.Tab);
        Assert.Equal("Play", (Host.Stage.Keys.Focused as Component)?.Object.Name);
        Host.Click("back-10");
        Host.Step(10);
        // The jump back undoes the one forward; the tolerance allows for what was played in
        // between.
        Assert.Equal(place, Transport.Position, 0.3f);
        // However often the learner pauses.
        var count = Cloud.Database.Root.Child("v1/song_stats/standard/101/count");
        Assert.Equal(1L, Wait(count.GetValueAsync()).Value);
    }

    [Fact]
    public void AFingerOnThePositionHoldsTheSongUntilItLetsGo()
    {
        Open();
        Play();
        var slider = Host.Find("Position").GetBelow<Slider>()!.Rect.WorldCorners();
        // Halfway between two opposite corners, which on the slider means half of the song.
        var middle = (slider[0] + slider[2]) / 2;
        Host.Press(middle);
        Host.Step(20);
        // The song is held for as long as the finger is down and runs again after the release,
        // from the new place.
        Assert.False(Transport.Transporting);
        Host.Release(middle);
        Host.Step(20);
        Assert.True(Transport.Transporting);
        Assert.Equal(Transport.Duration / 2, Transport.Position, 0.5f);
    }

    [Fact]
    public void AnotherTempoAndAnotherRecordingGoOnAtTheSamePlace()
    {
        Open();
        Play();
        Host.PlayUntil(Transport, 1.2f);
        // Just inside the left end of the bar, which selects the slow tempo of 62.
        Host.Click(Host.Find("Tempo bar").GetBelow<Slider>()!.Rect.WorldCorners()[0] + new Vector2(2, 20));
        Host.StepUntil(() => !Transport.IsLoading);
        Assert.Equal(62, Transport.Tempo);
        Host.Click(Host.Find("Versions").GetAllBelow<Button>()[^1].Rect.WorldMiddle);
        // IsLoading is false until the change has begun, so without these frames the next wait
        // could end at once.
        Host.Step(2);
        Host.StepUntil(() => !Transport.IsLoading);
        Host.Step(30);
        Assert.Equal(((int)SongStreamVersion.Metronome, 62), (Transport.Version, Transport.Tempo));
        Assert.Equal(
            SongStreamVersion.Metronome, CoreModelLocator.CoreModel.Value.TirrookeData.StreamVersioPreference);
        Assert.True(Transport.Transporting);
        Assert.InRange(Transport.Position, 1.2f, 1.8f);
        RouterSingleton.PushUrl("karaoke/102/player/");
        Host.Step(20);
        Host.StepUntil(() => HasSong);
        // The stored preference is Metronome by now, yet the other song comes up with the full
        // band.
        Assert.Equal((int)SongStreamVersion.BandFull, Transport.Version);
    }

    [Fact]
    public void WhoStopsWhileBeatsAreCountedIsCountedInAgain()
    {
        Open();
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        // The second round shows that a stop during the count leaves nothing behind: the next
        // click counts again instead of playing.
        for (var i = 0; i < 2; i++)
        {
            Host.Click("Play");
            Host.Step(40);
            Assert.True(Transport.Counting);
            Host.Click("Play");
            Host.Step(10);
            Assert.Equal((false, false), (Transport.Counting, Transport.Transporting));
            Assert.Equal(0, Transport.Position, 0.001f);
        }
    }

    [Fact]
    public void OfTwoSongsTheLaterOneIsPlayedAndNothingSoundsBehindOtherPages()
    {
        Open();
        // Pushed without a frame in between, so the second song overtakes the first while that is
        // being opened.
        RouterSingleton.PushUrl("karaoke/102/player/");
        Play();
        Assert.Equal("102", Player.Content?.SongId);
        // Kept in a variable because the property would look for the page again after it has been
        // left.
        var transport = Transport;
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        Assert.False(transport.Transporting);
        RouterSingleton.PopUrl();
        Host.Step(30);
        Play();
        Assert.Equal("102", Player.Content?.SongId);
    }

    /// As quickly as a finger can be, or quicker.
    [Fact]
    public void WhatBelongsToASongBelongsToTheOneThatPlays()
    {
        Open();
        for (var i = 0; i < 12; i++)
        {
            RouterSingleton.PushUrl("karaoke/102/player/");
            // Leaves 0, 1 or 2 frames before the next push, so song 102 is overtaken at different
            // stages of its loading.
            Host.Step(i % 3);
            RouterSingleton.PushUrl("karaoke/103/player/");
            Host.Step(3);
            Host.StepUntil(() => HasSong);
            Host.Step(2);
            Assert.Equal(
                ("103", "103"), (Player.Content?.SongId, CoreModelLocator.CoreModel.Value.TirrookeData.currentSongId));
        }
    }

    [Fact]
    public void ASongThatALinkOpensIsInItsPlaylistAndCountsByItsAddress()
    {
        Open("home/");
        // The playlist must be in the model before the link names it, since the link gives just
        // its key and an index.
        CoreModelLocator.CoreModel.CursorMySongs().Swap(static songs => songs with
        {
            Playlists = songs.Playlists.Assoc("mine", new("Mine", default, null, ["101", "103"])),
        });
        Host.Step();
        RouterSingleton.HandleLink("karaoke/101/player/?playlist=mine&index=0");
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        List<string> completed = [];
        Player.SceneData.OnCompleteSong.AddListener(completed.Add);
        Play();
        // Three quarters of it, and on to the next one.
        for (var i = 0; i < 5; i++)
            Host.Click("forward-10");
        Host.Step(5);
        // The sound is sought on another thread, and until then the page shows that it loads.
        Host.WaitFor("next");
        Host.Click("next");
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Assert.Equal("103", Player.Content?.SongId);
        // The parameters come back in alphabetical order, whatever their order in the link, so a
        // song counts under one address.
        Assert.Equal(["karaoke/101/player/?index=0&playlist=mine"], completed);
        RouterSingleton.GoBack();
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Assert.Equal("101", Player.Content?.SongId);
    }

    [Fact]
    public void WhatNobodyListenedToIsNoResult()
    {
        Open();
        Play();
        // Eight jumps of ten seconds lead past the end of the song, where the learner is asked for
        // a rating.
        for (var i = 0; i < 8; i++)
            Host.Click("forward-10");
        Host.Step(60);
        Host.Click("Nailed it, start to finish");
        Host.Step(60);
        Host.WaitFor("Let Tirro listen");
        // A rating alone makes no entry: the microphone heard nothing, so the page offers
        // listening instead of a result.
        Assert.Empty(CoreModelLocator.CoreModel.Value.ChordHistory.HistoryDatapoints);
        Host.Click("Leave");
        Host.Step(60);
        // Leaving the result also leaves the song's page, which is missing from what remains.
        Assert.Equal(["play/", "home/"], RouterSingleton.Bookmark);
    }

    [Fact]
    public void ASongWaitsForWhoeverReadsAboutHeadphones()
    {
        Open();
        Play();
        Host.PlayUntil(Transport, 0.5f);
        Host.Click("Microphone");
        Host.Step(60);
        // Taken while the question is open; the song must go on from here once it is answered.
        var place = Transport.Position;
        Assert.False(Transport.Transporting);
        Host.Click("Not now");
        Host.Step(20);
        Assert.True(Transport.Transporting);
        Assert.InRange(Transport.Position, place, place + 0.2f);
    }

    /// In the very frame in which it comes.
    [Fact]
    public void WhoeverLeavesBeforeTheSongIsThereIsNotAskedForTheMicrophone()
    {
        Open();
        Host.StepUntil(() => HasSong);
        RouterSingleton.GoBack();
        Host.Step(60);
        // Open has given consent, so it is taken back here; otherwise there would be no reason to
        // ask and the last check would show nothing.
        Host.Stage.MicrophoneConsent.IsGiven = MicPermission.DidRequestMicrophonePermission = false;
        Host.Stage.Scenes.Find<MediaPlayer>()!.Happened.AddListener(static what =>
        {
            // Leaves from inside the player's own event, before the page has had a frame to react
            // to the song.
            if (what == MediaEvent.ReadyToPlay)
                RouterSingleton.GoBack();
        });
        RouterSingleton.PushUrl(Address);
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "home/");
        Host.Step(60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    [Fact]
    public void AResultIsStillThereAfterTheWindowWasAway()
    {
        Open();
        Play();
        for (var i = 0; i < 8; i++)
            Host.Click("forward-10");
        Host.Step(60);
        // The window goes away while the rating is still open, and the sound output is lost later,
        // when the result is shown. Neither may close what the learner sees.
        Host.Pause();
        Host.Step(10);
        Host.Resume();
        Host.Step(10);
        Host.Click("Getting there");
        Host.Step(60);
        Host.Stage.TellSoundOutputLost();
        Host.Step(60);
        Host.WaitFor("Let Tirro listen");
    }

    [Fact]
    public void WhoeverDoesNotRateASongLeavesItAlsoIfALinkHasLedThere()
    {
        Open("home/", static model => model with { TirrookeData = model.TirrookeData with { TutorialShown = true } });
        Host.Stage.MicrophoneConsent.IsGiven = true;
        RouterSingleton.HandleLink(Address);
        Play();
        for (var i = 0; i < 8; i++)
            Host.Click("forward-10");
        Host.Step(60);
        // By the keys the answers come first.
        Host.Key(Key.Tab);
        Assert.Equal("Nailed it, start to finish", (Host.Stage.Keys.Focused as Component)?.Object.Name);
        Host.Click("Skip");
        Host.Step(60);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        // The page has to be gone and not merely covered, or it could still be found here.
        Assert.Null(Host.Stage.Scenes.Find<TirrookeViewContent>());
    }

    [Fact]
    public void WhoeverTunesInTheMiddleOfASongGoesOnThere()
    {
        Open();
        Play();
        // A tempo other than the usual one, so that the return can show that tempo and place are
        // both remembered.
        Host.Click(Host.Find("Tempo bar").GetBelow<Slider>()!.Rect.WorldCorners()[0] + new Vector2(2, 20));
        Host.PlayUntil(Transport, 2.2f);
        Host.Click(Host.Find("Place of tuner").Rect.WorldMiddle);
        Host.Step(60);
        Assert.StartsWith("tune/", RouterSingleton.CurrentUrl);
        RouterSingleton.GoBack();
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        // The song comes back paused, at its old place and tempo, and waits for the learner to
        // press Play.
        Assert.Equal((false, 62), (Transport.Transporting, Transport.Tempo));
        Assert.InRange(Transport.Position, 2.2f, 2.7f);
        Host.Click("Play");
        Host.Step(20);
        Assert.True(Transport.Transporting);
        // Only there.
        RouterSingleton.PushUrl("karaoke/102/player/");
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        // The remembered place belongs to song 101, and another song starts at its beginning.
        Assert.Equal(0, Transport.Position, 0.01f);
    }

    /// The page is still on its way out.
    [Fact]
    public void WhoeverThinksBetterOfLeavingHasTheSongAgain()
    {
        Open();
        Play();
        Host.PlayUntil(Transport, 0.5f);
        RouterSingleton.PushUrl("home/");
        Host.Step(5);
        RouterSingleton.GoBack();
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        // The player comes back pausing, though it was running when the learner left.
        Assert.Equal((true, false), (Player.States.IsPausing, Transport.Transporting));
        Host.Click("Play");
        Host.StepUntil(() => Transport.Transporting);
    }

    [Fact]
    public void ASongThatLoadsAtItsBeginningIsNotCountedInAgain()
    {
        Open();
        Play();
        // Position 0 is where a start would be counted in. The song is running already, so loading
        // it again there must go on without a count.
        Player.Movement.RewindToStart();
        Player.States.Load();
        Host.Step(5);
        Assert.Equal((false, true), (Transport.Counting, Transport.Transporting));
    }

    [Fact]
    public void PulledOutHeadphonesPauseTheSong()
    {
        // Set before the page opens, because the microphone is expected to hear from the start of
        // the song.
        Host.ChangeOutput("Headphones");
        Open();
        Play();
        Assert.True(Player.Follower.Microphone.IsHearing);
        Host.ChangeOutput("Speakers", isLoss: true);
        Host.Step(3);
        // Losing the output stops the song and the listening together; a click then plays on over
        // the speakers.
        Assert.Equal((false, false), (Transport.Transporting, Player.Follower.Microphone.IsHearing));
        Host.Click("Play");
        Host.Step(20);
        Assert.True(Transport.Transporting);
    }

    [Fact]
    public void ASongThatIsNotThereIsToldAndLeft()
    {
        Open("karaoke/none/player/");
        Host.StepUntil(() => Host.Stage.Scenes.Find("Error")?.Get<TextLabel>()?.Text == "This song isn't offered any more.");
        Assert.Contains("Back", Host.Stage.Scenes.FindAll<TextLabel>().Select(static label => label.Text));
        Host.Click("Cancel");
        Host.Step(60);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
    }

    /// The song's recording is the learner's ukulele.
    private void PlayWithAUkulele()
    {
        global::Cairnel.SampleInput.AnalysesAtOnce = true;
        var recording = SoundClip.Decode(File.ReadAllBytes(
            Path.Combine(Folders.Packaged, "songs", "101", "PracticeFull-100.ogg")));
        // The clip has two channels, so each frame takes two samples.
        var heard = new float[2 * recording.Frames];
        recording.Read(heard, 0);
        Play();
        // Waits for the first bar, so that the recording spoken below begins together with the
        // song.
        Host.PlayUntil(Transport, 0);
        // Skips a quarter of a second and one bar of four beats at 88 a minute, together 0.25 +
        // 2.73 = 2.98 seconds of the recording.
        var begin = (int)((0.25 + 240 / 88.0) * recording.Rate);
        // Keeps the first sample of each pair, which makes one channel of the two.
        Host.Speak([.. heard.Chunk(2).Skip(begin).Select(static frame => frame[0])]);
    }

    [Fact]
    public void TheChordThatWentWorstLeadsToAMinuteOfItsChanges()
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        PlayWithAUkulele();
        // The ukulele is heard for almost three bars, and the jumps then pass chords that get no
        // such hearing.
        Host.PlayUntil(Transport, 2.9f);
        for (var i = 0; i < 8; i++)
            Host.Click("forward-10");
        Host.Step(60);
        Host.Click("Getting there");
        Host.Step(90);
        Host.Click("Advice");
        Host.Step(60);
        // Unescaped first, so the check holds whether or not the comma is encoded in the address.
        Assert.Equal("practice/chordminute/?chords=C,G7", Uri.UnescapeDataString(RouterSingleton.CurrentUrl));
        RouterSingleton.GoBack();
        Host.Step(60);
        Host.StepUntil(() => HasSong);
        Assert.Equal("101", Player.Content?.SongId);
    }

    [Fact]
    public void ChordsThatAreHeardGetACheck()
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        var correct = 0;
        // Added before the song starts, so that no early chord goes uncounted.
        Player.OnCorrectChord += () => correct++;
        PlayWithAUkulele();
        Host.PlayUntil(Transport, 4.9f);
        // One chord of leeway, since the last may or may not be recognised by the time bar 4.9 is
        // reached.
        Assert.InRange(correct, 4, 5);
        Host.Click("Microphone");
        Host.Step(40);
        Host.WaitFor("Play on");
        AudioRouting.IsWearingHeadphones = false;
        Host.Step(3);
        // Listening depends on the headphones: without them the tracker is switched off within a
        // few frames.
        Assert.False(Player.Follower.Tracker.Enabled);
    }

    /// <summary>
    /// The same course in a narrow and in a wide window, whose layouts differ in where things are
    /// to be clicked.
    /// </summary>
    [Theory]
    [InlineData(412, 892)]
    [InlineData(892, 412)]
    public void AfterTheLastBarTheLearnerRatesAndSeesTheResult(int width, int height)
    {
        Host.Resize(width, height);
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Play();
        Host.StepUntil(() => Transport.Position > 0.2f);
        for (var i = 0; i < 8; i++)
            Host.Click("forward-10");
        Host.Step(60);
        Assert.False(Transport.Transporting);
        Host.Click("Getting there");
        // On its way out the question takes no other answer.
        Host.Click(Host.Find("Nailed it, start to finish").Rect.WorldMiddle);
        Host.Step(90);
        var model = CoreModelLocator.CoreModel.Value;
        // Two stars belong to the first answer, so the click on the other one while the question
        // was closing changed nothing.
        Assert.Equal(2, model.ProgressionData.SongSelfAssessmentEvents["101"].starAmount);
        // The chord at each of the places that were jumped to.
        Assert.InRange(Assert.Single(model.ChordHistory.HistoryDatapoints).totalChords.Sum(), 1, 9);
        Host.Click("More results");
        Host.Step(60);
        Host.WaitFor("This song");
        Host.Click("back");
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        // Coming back from the results gives a fresh song: no end screen is left, and Play counts
        // in from the beginning.
        Assert.Null(Host.Stage.Scenes.Find("End screen"));
        Host.Click("Play");
        Host.Step(30);
        Assert.True(Transport.Counting);
    }

    [Fact]
    public void TheFavouritesAreAPlaylistThatLeadsFromSongToSong()
    {
        Open();
        Host.StepUntil(() => HasSong);
        Host.Click("Favourite");
        Host.Step(2);
        Assert.Equal(["101"], CoreModelLocator.CoreModel.Value.MySongs.Favourites.Select(static song => song.Key));
        CoreModelLocator.CoreModel.CursorMySongs().Swap(static songs => songs with
        {
            Playlists = songs.Playlists.Assoc("mine", new("Mine", default, null, ["101", "gone", "103"])),
        });
        Host.Step();
        RouterSingleton.PushUrl(Address + "?playlist=mine&index=0");
        Host.Step(20);
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        Host.Click("next");
        Host.Step(20);
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        Assert.Equal("103", Player.Content?.SongId);
        Assert.Equal("karaoke/103/player/?index=1&playlist=mine", RouterSingleton.CurrentUrl);
        // At the end of the playlist there is nothing to go on to, and the song stays.
        Host.Click("next");
        Host.Step(20);
        Assert.Equal("103", Player.Content?.SongId);
        // So do the results.
        RouterSingleton.GoBack();
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Player.Routes.Open(ResultScreen.AddressOf("101"));
        Host.WaitFor("Next song");
        Host.Step(30);
        Host.Click("Next song");
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Assert.Equal("karaoke/103/player/?index=1&playlist=mine", RouterSingleton.CurrentUrl);
        // Two clicks mark song 103 and unmark it again, so 101 is the one favourite left.
        Host.Click("Favourite");
        Host.Click("Favourite");
        Host.Step(2);
        Assert.Single(CoreModelLocator.CoreModel.Value.MySongs.Favourites);
    }

    [Fact]
    public void ThePageOfSongsLeadsToASongAndBack()
    {
        Open("play/");
        Host.WaitFor("Evening Lamps");
        Host.Step(30);
        Host.Click("Evening Lamps");
        Host.Step(60);
        Play();
        Player.Routes.Open(ResultScreen.AddressOf("102"));
        Host.Step(60);
        Assert.Equal("karaoke/102/results/", RouterSingleton.CurrentUrl);
        // A drag from the left edge to the right goes back, here from the results to the song.
        Host.Drag(new(3, 500), new(350, 500));
        Host.Step(60);
        Host.StepUntil(() => HasSong);
        Assert.Equal("102", Player.Content?.SongId);
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.Equal("play/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void BeforeTheFirstSongThePageExplainsItself()
    {
        Open(isFirstSong: true);
        Host.StepUntil(() => HasSong);
        Host.Step(60);
        for (var i = 0; i < 2; i++)
        {
            // The buttons are looked up again in each round, because the first click changes what
            // the tutorial shows.
            Host.Click(Player.KaraokeTutorial.Body.GetAllBelow<Button>()[0].Rect.WorldMiddle);
            Host.Step(60);
        }

        Assert.True(CoreModelLocator.CoreModel.Value.TirrookeData.TutorialShown);
        Play();
        Host.Click("three-dots");
        Host.Step(60);
        Host.Click("Turn the page");
        Host.Step(60);
        Assert.True(LayoutManager.IsLandscape);
        // Turning the page changes the layout under a running song, which must not stop for it.
        Assert.True(Transport.Transporting);
    }
}
