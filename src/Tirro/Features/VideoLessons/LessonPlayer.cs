using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.VideoLessons;

/// <summary>The controls of a lesson: a white panel below the video in portrait, and a dark one above it on a wide
/// screen.</summary>
internal sealed class LessonPlayer
{
    /// <summary>The height of the controls on a wide screen, with their distance from the lower edge.</summary>
    public const float WideHeight = BarMargin + BarHeight;

    /// <summary>The distance of the content below the video from the upper edge, in portrait.</summary>
    public const float ContentTop = 389;

    /// <summary>How many seconds the buttons jump back and forward.</summary>
    private const double JumpSeconds = 10;

    private const float PanelHeight = 144;
    private const float BarHeight = 88;
    private const float BarMargin = 24;
    private const float SinkingSeconds = 0.2f;

    /// <summary>How far the controls move down in a low window, which shows less of the video.</summary>
    private const float LowWindowDrop = 26;
    private const float LowWindowBarHeight = 72;
    private const float LowWindowCaptionScale = 0.7f;

    /// <summary>The distance of the captions from the lower edge of a low window. The video names the fingers right
    /// above.</summary>
    private const float LowWindowCaptionBottom = 84;

    private static readonly float[] Rates = [0.5f, 0.75f, 1];

    private readonly RoundedImage _background = new() { Radius = new(28, 28, 0, 0), Shadow = Theme.Elevation("bar") };
    private readonly SceneObject _bar;
    private readonly SceneObject _buttonDiscs;
    private readonly SceneObject[] _speeds;
    private readonly TextLabel _currentTime = BuildTimeLabel();
    private readonly TextLabel _totalTime = BuildTimeLabel();
    private readonly List<Icon> _icons = [];
    private readonly Icon _subtitleIcon = new();
    private readonly Icon _rotateIcon = new();
    private readonly SpeedLayout _speedLayout;

    /// <param name="isIdle">Whether there is nothing to play yet.</param>
    /// <param name="hasSubtitles">Whether the page shows subtitles.</param>
    /// <param name="top">The space between the title and the video.</param>
    /// <param name="sideMargin">The space beside the controls on a wide screen.</param>
    public LessonPlayer(Func<bool> isIdle, Func<bool> hasSubtitles, float top, float sideMargin)
    {
        BusyIndicator spinner = new();
        MediaPlayer player = new() { Screen = new() };
        Icon playIcon = new() { Shape = Theme.Icon("play"), Colour = Theme.Colour("white/default") };
        var play = Buttons.Primary("", () => Controls?.OnPlay(), EdgeRect(0.5f, 0, 60, 68))
            .With(new Shortcut { Key = Key.Space }).With(new SceneObject("Sign") { Anchored.Middle(32, 32), playIcon });
        play.Name = "play";
        _bar = Sliders.Build(0, static _ => { }, Anchored.Bottom(Sliders.Height, 98, 76), "blue/500").With(
            Responsive.Layouts(Anchored.Bottom(Sliders.Height, 98, 76), BuildWideSliderRect()));
        Controls = new()
        {
            Player = player, ProgressBar = _bar.GetOrAdd<Slider>(), CurrentTime = _currentTime, TotalTime = _totalTime,
            PlayButton = playIcon, PlayPicture = Theme.Icon("play"),
            PausePicture = Theme.Icon("pause"), Spinner = spinner, HostedFiles = VideoFiles.Folder,
            EnableSubtitles = true, IsIdle = isIdle,
        };
        _speeds =
        [
            BuildSpeeds(Anchored.Top(Segments.Height, 0, PageFrame.Margin), Segments.Style.Plain),
            BuildSpeeds(WideRect(1, -232, 202, Segments.Height), Segments.Style.Night).With(new DisableOnPortrait()),
        ];
        Rotator = new() { Image = _rotateIcon };
        _buttonDiscs = new SceneObject("Discs") { RectNode.Fill() }.With(BuildDisc(0, 44), BuildDisc(1, -44));
        RectNode spinnerRect = new() { Anchor = new(0.5f, 1), Position = new(0, -214 - top), SizeDelta = new(80, 60) };
        var speed = Parts.Text("Speed", "Title 1", Anchored.Top(24, 0, PageFrame.Margin));
        _speedLayout = new() { Top = ContentTop + top, Title = speed, Speeds = _speeds[0].Rect };
        var loweredRect = RectNode.Fill();
        loweredRect.Position = new(0, -LowWindowDrop);
        Object = new SceneObject("Player")
        {
            RectNode.Fill(), Responsive.ForPhoneLandscape(RectNode.Fill(), loweredRect), player, Controls, Rotator,
            new SceneObject("Panel")
            {
                Anchored.Bottom(PanelHeight),
                Responsive.Layouts(
                    Anchored.Bottom(PanelHeight),
                    Anchored.Bottom(LowWindowBarHeight, BarMargin + (BarHeight - LowWindowBarHeight) / 2, sideMargin),
                    Anchored.Bottom(BarHeight, BarMargin, sideMargin)),
                _background,
                new PageFooter(),
            },
            _buttonDiscs, _bar,
            BuildSlot("Now", EdgeRect(0, 38, 120, 52, 20), WideRect(0, 263, 52, 20)).With(_currentTime),
            BuildSlot("Whole", EdgeRect(1, -38, 120, 52, 20), WideRect(1, -370, 52, 20)).With(_totalTime),
            WithLayouts(play, EdgeRect(0.5f, 0, 60, 68), WideRect(0, 140, 64, 64)),
            BuildJumpButton("back-10", -JumpSeconds, Key.Left, EdgeRect(0.5f, -85, 60, 48), WideRect(0, 76, 44, 44)),
            BuildJumpButton("forward-10", JumpSeconds, Key.Right, EdgeRect(0.5f, 85, 60, 48), WideRect(0, 204, 44, 44)),
            BuildIconButton("Subtitles", _subtitleIcon, () => Subtitles?.OnSubtitles(!Subtitles.SubtitlesVisible.Value),
                EdgeRect(0, 44, 60, 48), WideRect(1, -104, 44, 44)),
            BuildIconButton(
                "Turn", _rotateIcon, Rotator.OnClicked, EdgeRect(1, -44, 60, 48), WideRect(1, -60, 44, 44)),
            new SceneObject("Speed")
            {
                RectNode.Fill(), new DisableOnLandscape(), speed, _speeds[0], _speedLayout,
            },
            _speeds[1],
            new SceneObject("Loading", active: false)
            {
                spinnerRect, Responsive.Layouts(spinnerRect, Anchored.Middle(80, 60)), spinner,
            },
        };
        // Shortcuts also work while the buttons are hidden, and show them again.
        foreach (var shortcut in Object.GetAllBelow<Shortcut>(withInactive: true))
            shortcut.Background = player.Screen;
        var caption = Parts.Label("", "Body 2", "white/default", HorizontalAlignment.Center, VerticalAlignment.Middle);
        RectNode captionRect = new() { Anchor = new(0.5f, 0), Pivot = new(0.5f, 0) };
        Subtitles = new()
        {
            Player = player, Text = caption, Background = new() { IsHitTestVisible = false }, Panel = captionRect,
            ButtonIcon = _subtitleIcon, IsAllowed = hasSubtitles,
        };
        SceneObject captionBox = new("Box")
        {
            RectNode.Fill(), Subtitles.Background,
            new SceneObject("Ground")
            {
                captionRect,
                new RoundedImage { Radius = 8, Colour = Theme.Colour("caption-ground"), IsHitTestVisible = false },
                new SceneObject("Words") { Anchored.Inside(12, 6, 12, 6), caption },
            },
        };
        CaptionAnimator = captionBox.Animate(new AssetAnimationProperty(PropertyType.AnchorY, -WideHeight)
        {
            AppearDuration = SinkingSeconds, DisappearDuration = SinkingSeconds,
        });
        var captionsRect = Anchored.Top(44, 317 + top, 8);
        var wideCaptionsRect = Anchored.Bottom(86, WideHeight + 12, 40);
        var lowCaptionsRect = Anchored.Bottom(86, LowWindowCaptionBottom, 40);
        lowCaptionsRect.Scale = new(LowWindowCaptionScale);
        Captions = new("Captions")
        {
            captionsRect, Responsive.Layouts(captionsRect, lowCaptionsRect, wideCaptionsRect), Subtitles, captionBox,
        };
    }

    public SceneObject Object { get; }

    /// <summary>The captions, which stay visible while the controls fade out.</summary>
    public SceneObject Captions { get; }

    /// <summary>Moves the captions to the lower edge while the controls are hidden.</summary>
    public SimpleAnimator CaptionAnimator { get; }

    public VideoControls Controls { get; }

    public Subtitles Subtitles { get; }

    /// <summary>Returns the height of the content below the video in portrait, for the width of the page.</summary>
    public Func<float, float> GetContentHeight { set => _speedLayout.GetContentHeight = value; }

    private TirroVideoScreenRotator Rotator { get; }

    /// <summary>Switches the colours and sizes between portrait and a wide screen.</summary>
    public void SetLayout(bool isWide)
    {
        _buttonDiscs.Active = !isWide;
        _background.Radius = isWide ? new(28) : new(28, 28, 0, 0);
        _background.Colour = Theme.Colour(isWide ? "player-ground" : "surface-white");
        _currentTime.Colour = _totalTime.Colour = Theme.Colour(isWide ? "white/default" : "text-tertiary");
        foreach (var icon in _icons)
            icon.Colour = Theme.Colour(isWide ? "white/default" : "text-primary");
        _subtitleIcon.Colour = Theme.Colour(isWide ? "accent1" : "action-primary");
        var colour = Theme.Colour(isWide ? "accent1" : "blue/500");
        _bar.Find("Line")?.Get<RoundedImage>()?.Colour =
            isWide ? Colour.White.WithAlpha(0.25f) : Theme.Colour("bar-track");
        _bar.Find("Line/Filled")?.Get<RoundedImage>()?.Colour = colour;
        _bar.Find("Knob")?.Get<RoundedImage>()?.BorderColour = colour;
        Subtitles.Text.Style = Theme.Text("Body 2") with
        {
            Align = HorizontalAlignment.Center,
            Size = isWide ? 22 : 14,
            LineHeight = isWide ? 31 : 20,
        };
        Subtitles.UpdateLayout();
    }

    private SceneObject BuildSpeeds(RectNode rect, Segments.Style style) =>
        Segments.Build(["Half", "Slow", "Normal"], Rates.Length - 1, SetSpeed, rect, style: style);

    /// <summary>Sets the speed on the switches of both orientations.</summary>
    private void SetSpeed(int index)
    {
        Controls.SetPlaybackRate(Rates[index]);
        foreach (var speeds in _speeds)
            speeds.GetOrAdd<MultiToggle>().SelectedIndex = index;
    }

    /// <summary>Positions the centre of a control relative to the left (0) or right (1) edge, and to the lower one.
    /// Without a height, the control is square.</summary>
    private static RectNode EdgeRect(float edge, float x, float y, float width, float height = 0) => new()
    {
        Anchor = new(edge, 0), Position = new(x, y), SizeDelta = new(width, height == 0 ? width : height),
    };

    private static RectNode WideRect(float edge, float x, float width, float height) =>
        EdgeRect(edge, x, BarMargin + BarHeight / 2, width, height);

    private static RectNode BuildWideSliderRect()
    {
        RectNode line = new() { AnchorMin = Vector2.Zero, AnchorMax = new(1, 0) };
        const float bottom = BarMargin + (BarHeight - Sliders.Height) / 2;
        line.SetOffsets(new(302, bottom), new(-404, bottom + Sliders.Height));
        return line;
    }

    private static SceneObject BuildSlot(string name, RectNode upright, RectNode wide) =>
        new(name) { upright, Responsive.Layouts(upright, wide) };

    private static SceneObject WithLayouts(SceneObject control, RectNode upright, RectNode wide) =>
        control.With(Responsive.Layouts(upright, wide));

    private static SceneObject BuildDisc(float edge, float x) => new("Disc")
    {
        EdgeRect(edge, x, 60, 48),
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Colour = Theme.Colour(edge == 0 ? "coral/100" : "surface-sunken"),
        },
    };

    private static TextLabel BuildTimeLabel() =>
        Parts.Label("00:00", "Number 3", "text-secondary", HorizontalAlignment.Center, VerticalAlignment.Middle);

    private SceneObject BuildJumpButton(string icon, double seconds, Key key, RectNode upright, RectNode wide)
    {
        var button = Buttons.Icon(icon, () => Controls.Rewind(seconds), upright, "text-primary", 28)
            .With(new Shortcut { Key = key });
        if (button.GetBelow<Icon>(withInactive: true) is { } iconImage)
            _icons.Add(iconImage);
        return WithLayouts(button, upright, wide);
    }

    private SceneObject BuildIconButton(string name, Icon icon, Action clicked, RectNode upright, RectNode wide)
    {
        if (icon == _rotateIcon)
            _icons.Add(icon);
        return new(name)
        {
            upright, Responsive.Layouts(upright, wide), new Touchable(), new Button { Clicked = { clicked } },
            new FocusRing(), new HoverShade(), new SceneObject("Sign") { Anchored.Middle(24, 24), icon },
        };
    }

    /// <summary>Places the choice of speeds between the content below the video and the panel. On a low screen its
    /// title is hidden.</summary>
    private sealed class SpeedLayout : Component, ISizeListener
    {
        private const float TitleHeight = 36;
        private const float ContentGap = 28;
        private const float PanelGap = 12;

        /// <summary>The y at which the content below the video begins.</summary>
        public required float Top { get; init; }

        public required SceneObject Title { get; init; }

        public required RectNode Speeds { get; init; }

        /// <summary>Returns the height of that content, for the width of the page.</summary>
        public Func<float, float> GetContentHeight
        {
            get;
            set
            {
                field = value;
                if (ActiveAndEnabled)
                    SizeChanged();
            }
        } = static _ => 0;

        public void SizeChanged()
        {
            var contentBottom = Top + GetContentHeight(Rect.Width);
            var y = Math.Min(
                contentBottom + ContentGap + TitleHeight, Rect.Height - PanelHeight - PanelGap - Segments.Height);
            Speeds.Position = new(0, -y);
            Title.Rect.Position = new(0, TitleHeight - y);
            Title.Active = y - TitleHeight >= contentBottom;
        }

        protected override void EnableStep() => SizeChanged();
    }
}
