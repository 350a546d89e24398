/*
 * Checks which song follows which when songs are played from a playlist or from the favourites.
 * OpenPlaylist stores the playlist "mine" with the songs 101, 102 and 103 and only then goes to an
 * address that refers to it. The tests move on by the buttons of the page, and WaitForSong holds
 * them until the player has the expected song.
 */
using Tirro.Model;

namespace Playing.Tests;

/// <summary>Plays the songs of a playlist, one after the other.</summary>
public sealed class PlaylistSongTests : SongPageTest
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void SkippingTheQuestionLeadsToTheNextSong(bool byKey)
    {
        OpenPlaylist("karaoke/101/player/?index=0&playlist=mine");
        Play();
        Host.SkimSong();
        // While the question opens, neither tap nor key is meant for it.
        Host.PressKey(Key.Escape);
        // The question still has to be there after these steps, which shows that the early key was
        // ignored.
        Host.Step(30);
        Host.WaitFor("How did it go");
        if (byKey)
            Host.PressKey(Key.Escape);
        else
            Host.Click("Skip");
        Host.WaitFor("Next song");
        Host.Step(30);
        // A skipped question must not leave an answer behind.
        Assert.Empty(CoreModelLocator.CoreModel.Value.ProgressionData.SongSelfAssessmentEvents);
        Assert.NotNull(Host.Stage.Scenes.Find("Play again"));
        Host.Click("Next song");
        WaitForSong("102");
        Host.StepUntil(() => Transport.Counting);
    }

    [Fact]
    public void PlayAllBeginsWithTheCountIn()
    {
        OpenPlaylist("play/playlist?id=mine");
        Host.Step(60);
        Host.Click("Play all");
        WaitForSong("101");
        Host.StepUntil(() => Transport.Counting);
        // The next song plays as long as the learner hasn't paused.
        Host.Click("next");
        WaitForSong("102");
        Host.StepUntil(() => Transport.Counting);
        Host.Click("Play");
        Host.Click("next");
        WaitForSong("103");
        // Gives the song time to start by itself, which it must not do after the pause.
        Host.Step(60);
        Assert.False(Transport.Counting || Transport.Transporting);
    }

    /// <summary>The songs after it have moved up.</summary>
    [Theory]
    [InlineData("102", "103")]
    [InlineData("103", null)]
    public void ARemovedSongKeepsItsPositionInThePlaylist(string song, string? next)
    {
        // The index is that of the full playlist. Without 102, index 1 holds 103, which comes
        // next. Without 103, index 2 is past the end, so only the way back to 102 is left.
        OpenPlaylist($"karaoke/{song}/player/?index={(song == "102" ? 1 : 2)}&playlist=mine");
        WaitForSong(song);
        SetPlaylist([.. new[] { "101", "102", "103" }.Where(other => other != song)]);
        // Going to the tuner and back opens the song's page again, now with the shorter playlist.
        Player.ToggleTuner();
        Host.Step(60);
        RouterSingleton.GoBack();
        Host.Step(30);
        WaitForSong(song);
        Assert.Equal(next is not null, Player.HasNextSongInPlayList);
        Host.Click(next is null ? "previous" : "next");
        WaitForSong(next ?? "102");
    }

    [Fact]
    public void FavouritesArePlayedInTheirOrder()
    {
        OpenPlaylist("home/");
        // 102 gets the earlier day and is expected to be played before 101, against the order of
        // their numbers.
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites().Swap(static favourites =>
            favourites.Assoc("102", new DateTime(2026, 3, 4)).Assoc("101", new DateTime(2026, 3, 5)));
        Host.Step();
        RouterSingleton.PushUrl("play/favorites");
        // The favourites say how long they take, as playlists do.
        Host.StepUntil(() => Host.Stage.Scenes.Find("Count")?.Get<TextLabel>()?.Text.EndsWith(" min") == true);
        Host.Step(60);
        Host.Click("Amazing Grace");
        WaitForSong("102");
        Host.Click("next");
        WaitForSong("101");
        Host.Click("close");
        Host.Step(60);
        // Closing leads back to the list, not to the song played before.
        Assert.Equal("play/favorites/", RouterSingleton.CurrentUrl);
    }

    private static void SetPlaylist(string[] songs)
    {
        CoreModelLocator.CoreModel.CursorMySongs().Swap(mine => mine with
        {
            Playlists = mine.Playlists.Assoc("mine", new("Mine", default, null, songs)),
        });
    }

    private void OpenPlaylist(string address)
    {
        Open("home/", isFirstSong: false);
        SetPlaylist(["101", "102", "103"]);
        Host.Step();
        RouterSingleton.PushUrl(address);
    }

    private void WaitForSong(string song)
    {
        // The song before may still be open, so its id is compared too. HasSong comes first, as
        // Player is only asked once there is a song.
        Host.StepUntil(() => HasSong && Player.Content?.SongId == song);
        Host.Step(30);
    }
}
