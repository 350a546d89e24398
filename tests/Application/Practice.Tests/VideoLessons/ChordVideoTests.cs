/*
 * Plays a short generated video in a VideoFrame and checks how it loads, seeks, pauses, ends and
 * hides its controls. The constructor replaces the stage's source of web media with a function
 * that notes each request, waits for _delay and then returns the file or throws. Tests steer
 * loading through _delay and _failures, which they must set before they show a video. Most tests
 * call Open, which returns once the player can play, and then let time pass by stepping the host.
 */
using Modules.Audio;
using SkiaSharp;
using Tirro.VideoLessons;

namespace Practice.Tests;

public sealed class ChordVideoTests : StageTest
{
    private const string Address = "https://lessons.example/am.avi";
    /// <summary>
    /// Also the number of pictures, since the file shows one per second. Expected times such as
    /// "00:30" and 15 depend on it.
    /// </summary>
    private const int Seconds = 30;

    private readonly VideoFrame _video = new("https://lessons.example/");
    private readonly List<string> _requests = [];

    /// <summary>Holds back the content of the video until it completes.</summary>
    private Task _delay = Task.CompletedTask;

    /// <summary>How many requests fail before the video loads.</summary>
    private int _failures;

    public ChordVideoTests()
    {
        using SKBitmap bitmap = new(16, 9);
        using var picture = bitmap.Encode(SKEncodedImageFormat.Jpeg, 50);
        // Thirty copies of one picture at one per second, with 30 * Mixer.Rate silent samples, so
        // that picture and sound end together.
        var file = AviFile.Create(
            [.. Enumerable.Repeat(picture.ToArray(), Seconds)], 1, new short[Seconds * Mixer.Rate]);
        Host.Stage.OpenWebMedia = async address =>
        {
            _requests.Add(address);
            await _delay;
            // Only the exact address yields the file, so other spellings in the tests must be
            // resolved to it by the frame. With _failures at 1, the first request compares 1 and
            // throws, the second compares 0 and succeeds. Other addresses don't use up a failure.
            return address == Address && _failures-- <= 0 ? new MemoryStream(file) : throw new IOException("Missing.");
        };
        Show(new SceneObject("Routes") { new AudioRouting() });
        _video.Object.Active = true;
        Show(new SceneObject("Place") { At(20, 100, 372, 210), _video.Object });
    }

    private MediaPlayer Player => _video.Controls.Player;

    /// <summary>
    /// Doesn't start a paused video, but one that follows a playing video plays on despite the
    /// false.
    /// </summary>
    private void Open(string address)
    {
        _video.Show(new("Am", address), playByDefault: false);
        Host.WaitUntil(() => Player.CanPlay);
        Host.Step(2);
    }

    private void SeekTo(float part)
    {
        // Corners 0 and 2 lie diagonally, so the interpolation sets how far along the bar the
        // click lands. Y is then replaced by the middle between corners 0 and 1, as the click
        // would otherwise miss a thin bar near its ends.
        var bar = Host.Find("Slider").Rect.WorldCorners();
        Host.Click(Vector2.Lerp(bar[0], bar[2], part) with { Y = (bar[0].Y + bar[1].Y) / 2 });
        Host.WaitUntil(() => !Player.IsSeeking);
        Host.Step(2);
    }

    [Fact]
    public void SeekingKeepsTheVideoPlayingOrPaused()
    {
        Open("video/vimeo/am.avi");
        Host.Click("play");
        Host.StepUntil(() => Player.Time > 1);
        // Half of 30 seconds is 15, and the tolerance of one second covers what plays during the
        // steps after the seek.
        SeekTo(0.5f);
        Assert.True(Player.IsPlaying);
        Assert.Equal(Seconds / 2, Player.Time, 1.0);
        Host.Click("play");
        // The click before this one paused the video, so the time stays at 0.2 * 30 = 6 seconds,
        // shown as "00:06".
        SeekTo(0.2f);
        Assert.False(Player.IsPlaying);
        Assert.Equal(("00:06", "00:30"), (_video.Controls.CurrentTime.Text, _video.Controls.TotalTime.Text));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void UnpluggingHeadphonesPausesTheVideo(bool isSliderHeld)
    {
        Open(Address);
        Host.Click("play");
        Host.StepUntil(() => Player.IsPlaying);
        var slider = Host.Find("Slider").Rect.WorldMiddle;
        if (isSliderHeld)
            Host.Press(slider);
        Host.ChangeOutput("Speakers", isLoss: true);
        Host.Step(2);
        // Letting go of the slider ends a seek, which must not resume the video that the lost
        // output has paused.
        if (isSliderHeld)
            Host.Release(slider);
        Host.Step(2);
        Assert.Equal((false, Theme.Icon("play")), (Player.IsPlaying, _video.Controls.PlayButton.Shape));
    }

    /// <summary>Pauses a video that is still loading, as one that plays.</summary>
    [Theory]
    [InlineData("minimise", false)]
    [InlineData("unplug", false)]
    [InlineData("unplug, play", true)]
    [InlineData("touch slider", true)]
    [InlineData("", true)]
    public void AVideoThatWasPausedWhileLoadingWaits(string actions, bool plays)
    {
        // Keeps the request open until SetResult, so that all actions happen while nothing can
        // play yet.
        TaskCompletionSource loaded = new();
        _delay = loaded.Task;
        _video.Show(new("Am", Address), playByDefault: true);
        Host.Step(2);
        // Splitting the empty text gives one empty action that matches no case. That row shows
        // that the video plays if nobody interferes.
        foreach (var action in actions.Split(", "))
        {
            switch (action)
            {
                // Coming back to the program doesn't restore the wish to play, so the video has to
                // wait.
                case "minimise":
                    Host.Pause();
                    Host.Resume();
                    break;
                case "unplug":
                    Host.ChangeOutput("Speakers", isLoss: true);
                    break;
                case "play":
                    Host.Click("play");
                    break;
                // Touching the slider is no pause, so the video still starts by itself.
                case "touch slider":
                    Host.Click("Slider");
                    break;
            }
        }

        loaded.SetResult();
        Host.WaitUntil(() => Player.CanPlay);
        Host.Step(5);
        Assert.Equal(plays, Player.IsPlaying);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AVideoThatLoadsOnlyAtTheSecondAttemptStillPlays(bool playByDefault)
    {
        _failures = 1;
        _video.Show(new("Am", Address), playByDefault);
        // The click comes before the video has loaded, so the wish to play must outlast the failed
        // first attempt, just like playByDefault.
        if (!playByDefault)
            Host.Click("play");
        Host.WaitUntil(() => Player.CanPlay);
        Host.Step(5);
        Assert.True(Player.IsPlaying);
    }

    [Fact]
    public void PlayAfterTheEndRestartsTheVideo()
    {
        // The opener knows only the bare address, so this loads only if the frame removes the
        // prefix.
        Open("/video/" + Address);
        Host.Click("play");
        // Leaves about 0.6 of the 30 seconds, so the end is reached after a few steps.
        SeekTo(0.98f);
        Host.StepUntil(() => !Player.IsPlaying);
        Host.Step();
        Assert.Equal(Theme.Icon("play"), _video.Controls.PlayButton.Shape);
        Host.Click("play");
        // A time below 2 tells a restart from a video that plays on near second 30.
        Host.StepUntil(() => Player.IsPlaying && Player.Time is > 0 and < 2);
    }

    /// <summary>A learner compares chords slowly, one after the other.</summary>
    [Fact]
    public void TheNextVideoContinuesAtTheSameSpeed()
    {
        Open(Address);
        Host.Click("Slow");
        Host.Click("play");
        Host.StepUntil(() => Player.Time > 1);
        // The first video is still playing, which counts for more than playByDefault: false.
        _video.Show(new("C", "/video/" + Address), playByDefault: false);
        Host.StepUntil(() => Player.IsPlaying && Player.Time is > 0 and < 1);
        Assert.Equal((0.5f, true), (Player.Rate, Host.Find("Slow").Get<Toggle>()!.IsOn));
        SeekTo(0.98f);
        Host.StepUntil(() => !Player.IsPlaying);
        // The video before this one stopped at its end, not by a pause, so the next one starts
        // although it isn't told to.
        _video.Show(new("G", Address), playByDefault: false);
        Host.StepUntil(() => Player.IsPlaying);
        // An explicit pause does carry over: the video opened next is still paused after 30 steps.
        _video.Controls.Pause();
        Open(Address);
        Host.Step(30);
        Assert.False(Player.IsPlaying);
    }

    [Fact]
    public void AMissingVideoIsRequestedTwice()
    {
        _video.Show(new("Am", "https://lessons.example/gone.avi"), playByDefault: true);
        Host.WaitUntil(() => _requests.Count == 2);
        // Gives a third request time to show up, which the wait for the second alone would not
        // notice.
        Host.Step(30);
        Assert.Equal(2, _requests.Count);
    }

    [Fact]
    public void TheControlsHideWhileTheVideoPlays()
    {
        Open(Address);
        var controls = Host.Find("Controls").Get<Group>()!;
        Host.Click("play");
        Host.StepUntil(() => controls.Alpha == 0);
        // The click lands 20 units inside a corner of the video, away from the play button, and
        // only brings the controls back. The next click can then hit the button and pause, after
        // which the controls must stay.
        Host.Click(Host.Find("Video").Rect.WorldCorners()[2] - new Vector2(20, 20));
        Host.Step(20);
        Host.Click("play");
        Host.Step(60 * 5);
        Assert.Equal((false, 1), (Player.IsPlaying, controls.Alpha));
    }

    [Fact]
    public void ATapHidesAndShowsTheControls()
    {
        Open(Address);
        var controls = Host.Find("Controls").Get<Group>()!;
        // The video is paused, so the controls don't hide by themselves and each change comes from
        // a tap. Hidden controls must also let clicks through, not just be transparent.
        foreach (var isThere in new[] { false, true })
        {
            Host.Click(Host.Find("Video").Rect.WorldCorners()[2] - new Vector2(20, 20));
            Host.Step(30);
            Assert.Equal((isThere ? 1 : 0, isThere), (controls.Alpha, controls.IsHitTestVisible));
        }
    }
}
