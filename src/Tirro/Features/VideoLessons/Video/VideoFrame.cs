/*
 * Builds one video player with its overlay of buttons, slider and time labels, and plays the
 * videos passed to it. The constructor wires everything once: the controls drive the player and
 * report clicks and media events, the fader shows and hides the overlay, and a still picture
 * covers the screen. Each call of Show then reuses these objects for another video. The still goes
 * when the controls report that playback has started. The whole object begins inactive and isn't
 * activated here, so that is up to its owner.
 */
using Orvo.Remoting.Storage;
using Tirro.UI;

namespace Tirro.VideoLessons;

/// <summary>A video with controls on top of it.</summary>
public sealed class VideoFrame
{
    /// <summary>
    /// Shared by the mask, the background and the dark shade of the overlay, so that their corners
    /// coincide.
    /// </summary>
    private const float Radius = 16;

    /// <summary>How many seconds the buttons jump back and forward.</summary>
    private const double JumpSeconds = 10;

    /// <summary>
    /// Ignores taps, since it lies above the screen, whose button has to receive them.
    /// </summary>
    private readonly Image _thumbnail = new() { KeepsShape = true, IsHitTestVisible = false };
    private readonly SceneObject _preview;

    public VideoFrame(string hostedFiles = "")
    {
        BusyIndicator busyIndicator = new();
        RectNode spinnerRect = new() { Anchor = new(0.5f, 1), Position = new(0, -38), SizeDelta = new(80, 60) };
        SceneObject spinner = new("Loading", active: false) { spinnerRect, busyIndicator };
        SceneObject overlay = new("Controls")
        {
            new RoundedImage { Radius = Radius, Colour = Colour.Black.WithAlpha(0.35f), IsHitTestVisible = false },
        };
        var group = overlay.GetOrAdd<Group>();
        MediaPlayer player = new() { Screen = new() };
        // Has to exist before the controls, whose initializer takes its click handler.
        Fader = new()
        {
            Player = player, SimpleAnimator = overlay.Fade(0.2f, 0.2f), CanvasGroup = group, FadeDelay = 1,
        };
        // The controls are created further down, so the lambda looks them up when it runs and does
        // nothing while they are null.
        var play = Buttons.Round("play", () => Controls?.OnPlay(), Anchored.Middle(64, 64));
        // The callback is empty because the controls get the slider itself.
        var bar = Sliders.Build(0, static _ => { }, Anchored.Bottom(Sliders.Height, 4, 72), "blue/500");
        var currentTime = BuildTimeLabel(HorizontalAlignment.Left);
        var totalTime = BuildTimeLabel(HorizontalAlignment.Right);
        var slow = Chips.Choice("Slow", false, isSlow => Controls?.SetPlaybackRate(isSlow ? 0.5f : 1));
        Controls = new()
        {
            Player = player, ProgressBar = bar.GetOrAdd<Slider>(), CurrentTime = currentTime, TotalTime = totalTime,
            PlayButton = play.GetBelow<Icon>(withInactive: true) ?? new(), PlayPicture = Theme.Icon("play"),
            PausePicture = Theme.Icon("pause"), Spinner = busyIndicator, HostedFiles = hostedFiles,
            OnVideoButtonsClicked = { Fader.VideoButtonClicked }, OnVideoEventReceived = { OnVideoEvent },
        };
        _preview = new("Still", active: false) { _thumbnail };
        Object = new("Video", active: false)
        {
            player, Controls, Fader, new Mask { Radius = Radius },
            new RoundedImage { Radius = Radius, Colour = Theme.Colour("diagram-dark") },
            // The screen lies below the controls. Above them, it would get their taps.
            new SceneObject("Screen")
            {
                player.Screen, new Button { IsPointerOnly = true, Clicked = { Fader.OnBackgroundClickedChordLib } },
            },
            _preview, spinner,
            overlay.With(
                play, BuildJumpButton("back-10", -JumpSeconds, -70), BuildJumpButton("forward-10", JumpSeconds, 70),
                bar,
                new SceneObject("Now") { BuildCornerRect(0), currentTime },
                new SceneObject("Whole") { BuildCornerRect(1), totalTime },
                // The video names the fingers in its upper right corner.
                new SceneObject("Speed")
                {
                    Anchored.TopLeft(10, 10, 90, Chips.Height), new HorizontalGroup { Alignment = new(0, 0.5f) }, slow,
                }),
        };
    }

    public SceneObject Object { get; }

    public VideoControls Controls { get; }

    public TirroVideoControlFader Fader { get; }

    /// <summary>Opens a video. Its preview image is shown until it starts.</summary>
    public void Show(ChordInfo info, bool playByDefault)
    {
        // The still is set up before playback is requested. The other way round, a start reported
        // during that call would hide it too early, and it would then cover the running video.
        _thumbnail.Sprite = info.image;
        // Without an image the still is off, so none is left over from the previous video.
        _preview.Active = info.image is not null;
        Controls.PlayLessonVideo(info.videoUrl, playByDefault);
        Fader.ShowImmediate();
    }

    private void OnVideoEvent(MediaEvent kind)
    {
        if (kind != MediaEvent.Started)
            return;
        _preview.Active = false;
        // Hides the buttons, which would cover the fingers.
        Fader.SetMode(isPortrait: false);
    }

    /// <summary>
    /// The sign of the seconds gives the direction: -10 jumps back, 10 forward.
    /// </summary>
    private SceneObject BuildJumpButton(string icon, double seconds, float x) =>
        Buttons.Icon(icon, () => Controls.Rewind(seconds), Anchored.Middle(44, 44, x), "white/default");

    /// <summary>
    /// Side 0 is the left corner, with x = 14. Side 1 is the right one, with x = 14 - 28 = -14. As
    /// the pivot moves along with the anchor, both labels keep the same distance from their edge.
    /// </summary>
    private static RectNode BuildCornerRect(float side) => new()
    {
        Anchor = new(side, 0), Pivot = new(side, 0), Position = new(14 - 28 * side, 16), SizeDelta = new(50, 20),
    };

    private static TextLabel BuildTimeLabel(HorizontalAlignment align) =>
        Parts.Label("00:00", "Number 3", "white/default", align, VerticalAlignment.Middle);
}
