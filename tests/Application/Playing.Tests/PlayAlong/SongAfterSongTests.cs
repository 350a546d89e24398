/*
 * Checks what passes from one song to the next and what must not: playlist, address and stored
 * song are kept, while ticked chords and warnings are dropped. The tests change the address, step
 * the host until the song has been opened and then look at Player and at the core model. Skimming
 * to 0.8 of the duration takes a song past the three quarters from which it counts as completed,
 * which is also when its chords are saved.
 */
using Modules.Audio;
using Orvo.Music;
using Tirro.Model;
using Tirro.PlayAlong;

namespace Playing.Tests;

/// <summary>Opens a song after another one.</summary>
public sealed class SongAfterSongTests : SongPageTest
{
    [Fact]
    public void PlaysTheLaterSongAndPausesOnOtherPages()
    {
        Open();
        // The second song is asked for without waiting for the first to open.
        RouterSingleton.PushUrl("karaoke/102/player/");
        Play();
        Assert.Equal("102", Player.Content?.SongId);
        // Kept in a variable, so that the transport of the song can still be asked after its page
        // has been left.
        var transport = Transport;
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        Assert.False(transport.Transporting);
        RouterSingleton.PopUrl();
        Host.Step(30);
        Play();
        Assert.Equal("102", Player.Content?.SongId);
    }

    [Fact]
    public void ABarThatFailsToRenderIsSkipped()
    {
        Open();
        Play();
        var song = Player.Content!;
        // Shows the same song again, with its third bar replaced by one that throws when its
        // lyrics are read.
        Player.Follower.Rows.Content = new KaraokeContent(
            song.SongId, [.. song.Sections.Select(static (bar, i) => i == 2 ? new FaultyBar(bar) : bar)],
            song.Transport, song.Tempo, song.TimeSignature);
        Host.PlayUntil(Transport, 2.5f);
        // The failure must be logged once, not again with each step, and the bar after it must
        // still be drawn.
        Assert.Single(Host.Log, static line => line.Text.StartsWith("Karaoke playback exception, song id: 101"));
        Assert.NotNull(Host.Stage.Scenes.Find("Bar 4"));
    }

    /// <summary>Switches between songs faster than a learner could.</summary>
    [Fact]
    public void QuickSongChangesKeepTheStoredSongCorrect()
    {
        Open();
        for (var i = 0; i < 12; i++)
        {
            RouterSingleton.PushUrl("karaoke/102/player/");
            // Leaves 102 after 0, 1 or 2 steps, so that it is given up at different stages of
            // opening.
            Host.Step(i % 3);
            RouterSingleton.PushUrl("karaoke/103/player/");
            Host.Step(3);
            Host.StepUntil(() => HasSong);
            Host.Step(2);
            // The player and the core model have to agree after each round. A late result of 102
            // in either of them would show here.
            Assert.Equal(
                ("103", "103"), (Player.Content?.SongId, CoreModelLocator.CoreModel.Value.TirrookeData.currentSongId));
        }
    }

    [Fact]
    public void ALinkedSongKeepsItsPlaylistAndAddress()
    {
        Open("home/");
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
        Host.SkimSong(0.8f * Transport.Duration);
        // The song is opened on another thread. Until then the page shows that it loads.
        Host.WaitFor("next");
        Host.Click("next");
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Assert.Equal("103", Player.Content?.SongId);
        // The address is reported with index before playlist, although the link had them the other
        // way round.
        Assert.Equal(["karaoke/101/player/?index=0&playlist=mine"], completed);
        RouterSingleton.GoBack();
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Assert.Equal("101", Player.Content?.SongId);
    }

    [Fact]
    public void AClosedLinkedSongBeginsAtItsStartTheNextTime()
    {
        Open("home/");
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(static data => data with { TutorialShown = true });
        RouterSingleton.HandleLink(Address);
        Play();
        Host.PlayUntil(Transport, 1.1f);
        Host.Click("close");
        Host.Step(60);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        RouterSingleton.PushUrl(Address);
        Host.StepUntil(() => HasSong);
        Host.Step(30);
        // The song was left at 1.1, which must not be remembered.
        Assert.Equal(0, Transport.Position, 0.01f);
    }

    [Fact]
    public void ANewSongStartsWithoutTickedChords()
    {
        Open();
        Play();
        Host.PlayUntil(Transport, 0.1f);
        // Reports a chord as heard without any sound, so that exactly one is ticked.
        Player.Follower.Rows.OnCorrectChordDetected();
        Host.Step(30);
        Assert.Equal(1, Ticked());
        RouterSingleton.PushUrl("karaoke/102/player/");
        Host.Step(30);
        // The id is compared as well, since HasSong alone could still be true for the song before.
        Host.StepUntil(() => HasSong && Player.Content?.SongId == "102");
        Host.Step(30);
        Assert.Equal(0, Ticked());

        // A mark counts as soon as it is slightly visible, so one that is still fading counts too.
        int Ticked() => Host.Find("Rows").GetAllBelow<Group>()
            .Count(static group => group.Object.Name == "Heard" && group.Alpha > 0);
    }

    [Fact]
    public void ANewSongIsNotCalledTooLoud()
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Host.StepUntil(() => Player.Follower.Microphone.IsHearing);
        Player.Follower.Microphone.IsSongTooLoud = true;
        // Shows that the warning does appear, without which its absence later would prove nothing.
        Assert.Contains("Song too loud", Texts());
        RouterSingleton.PushUrl("karaoke/102/player/");
        Host.Step(30);
        Host.StepUntil(() => HasSong && Player.Content?.SongId == "102");
        Assert.DoesNotContain("Song too loud", Texts());

        IEnumerable<string> Texts() => Player.Follower.Microphone.SettingsButton.Object
            .GetAllBelow<TextLabel>().Select(static label => label.Text);
    }

    [Fact]
    public void SavesEachChordOnceTheSongCounts()
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Play();
        Host.PlayUntil(Transport, 1.1f);
        Host.SkimSong(0.7f * Transport.Duration);
        // At 0.7 of the song nothing is stored yet.
        Assert.Empty(CoreModelLocator.CoreModel.Value.ChordHistory.HistoryDatapoints);
        Host.SkimSong(0.8f * Transport.Duration);
        Host.StepQuicklyUntil(() => Transport.Transporting);
        var kept = ChordsKept();
        Host.PlayUntil(Transport, Transport.Position + 2);
        // Two more bars must add at least one chord. More than four would mean that chords were
        // saved again.
        Assert.InRange(ChordsKept(), kept + 1, kept + 4);

        // Also checks that there is a single datapoint: chords played after the first save belong
        // to the same one.
        static int ChordsKept() =>
            Assert.Single(CoreModelLocator.CoreModel.Value.ChordHistory.HistoryDatapoints).totalChords.Sum();
    }

    /// <summary>The program can be closed or killed at any moment, so the song is counted before its end.</summary>
    [Fact]
    public void ASongCountsOnceAfterThreeQuarters()
    {
        Open();
        Host.StepUntil(() => HasSong);
        var completed = 0;
        Player.SceneData.OnCompleteSong.AddListener(_ => completed++);
        Play();
        Assert.Equal(0, completed);
        GoOn();
        Assert.Equal(1, completed);
        // Repeats a part of the song, and opens the tuner in between.
        GoBack();
        Player.ToggleTuner();
        Host.Step(60);
        RouterSingleton.GoBack();
        Host.Step(30);
        Play();
        GoOn();
        // Skips to the end of the song, where the result appears but the song must not count a
        // second time.
        for (var i = 0; i < 3; i++)
            Host.Click("forward-10");
        Host.WaitFor("Nailed it, start to finish");
        Assert.Equal(1, completed);
        // Playing again starts a new count. The practised share falls back to almost nothing, so
        // the next three quarters complete the song once more.
        Player.PlayAgain();
        Host.StepQuicklyUntil(() => Transport.Transporting);
        Assert.InRange(Player.SongTransport.PracticedShare, 0, 0.1f);
        GoOn();
        Host.Quit();
        Host.Step(2);
        Host.Stage.Dispose();
        // Closing the program must neither lose the second completion nor add a third.
        Assert.Equal(2, completed);

        void GoOn() => Host.SkimSong(0.8f * Transport.Duration);

        void GoBack()
        {
            for (var i = 0; i < 3; i++)
                Host.Click("back-10");
            Host.Step(5);
            // The part already played doesn't complete the song again.
            Assert.False(Player.CheckForSongCompletion());
        }
    }

    [Fact]
    public void APlaylistLeadsFromSongToSong()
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
        // "gone" is no song, so it is passed over and not counted: 103 has index 1, not 2.
        Assert.Equal("karaoke/103/player/?index=1&playlist=mine", RouterSingleton.CurrentUrl);
        Host.Click("next");
        Host.Step(20);
        // There is no song after the last one, so the click changes nothing.
        Assert.Equal("103", Player.Content?.SongId);
        Host.Click("previous");
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        Player.Navigation.Route(ResultScreenView.UrlOf("101"));
        Host.WaitFor("Next song");
        Host.Step(30);
        Host.Click("Next song");
        Host.Step(30);
        Host.StepUntil(() => HasSong);
        // From the result screen the next song is opened with the mode for playing all, which the
        // button in the player didn't add.
        Assert.Equal("karaoke/103/player/?index=1&mode=play_all&playlist=mine", RouterSingleton.CurrentUrl);
        // Going back from here leads to the song, not to its result screen.
        Assert.StartsWith("karaoke/101/player/", RouterSingleton.PreviousUrl);
        Host.Click("Favourite");
        Host.Click("Favourite");
        Host.Step(2);
        // The two clicks on 103 cancel each other out, which leaves 101 as the only favourite.
        Assert.Single(CoreModelLocator.CoreModel.Value.MySongs.Favourites);
    }

    /// <summary>
    /// Passes everything on to a real bar except the lyrics, so that the bar has its place and time
    /// in the song and fails only when its words are read.
    /// </summary>
    private sealed class FaultyBar(IKaraokeContentSection bar) : IKaraokeContentSection
    {
        public float Position => bar.Position;
        public float Duration => bar.Duration;
        public IReadOnlyList<IKaraokeContentChord> Chords => bar.Chords;
        public IReadOnlyList<IKaraokeContentLyric> Lyrics => throw new FormatException();
        public TimeSignature? TimeSignature => bar.TimeSignature;
    }
}
