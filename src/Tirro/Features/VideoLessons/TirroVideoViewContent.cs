using Modules.Init;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.Streak;
using Tirro.UI;

namespace Tirro.VideoLessons;

/// <summary>Plays a lesson and offers the next one, or shows the chords of a song. A lesson counts as done when most of
/// it was watched.</summary>
public sealed class TirroVideoViewContent : TirroVideoViewLink.Content
{
    /// <summary>The seconds until the player has reached another position.</summary>
    private const float SeekSeconds = 0.1f;

    /// <summary>The share of a video that must be watched for praise.</summary>
    private const double MinWatchedShare = 0.5;

    /// <summary>The height of a song's tabs below the title.</summary>
    private const float TabsHeight = 44;

    /// <summary>The width beside the video that a song's tabs take on a wide page.</summary>
    private const float TabsWidth = SongTabs.LargeWindowRight + 12;

    private const float NoteWidth = 176;
    private const float NextCardHeight = 96;

    private readonly LessonPlayer _player;
    private readonly LessonTitles _titles;
    private readonly TirroNextVideo[] _nextCards;
    private readonly TirroVideoControlFader _fader;
    private readonly TirroChordButtonHandler _chords;
    private readonly TirroFretboard _diagram = Fretboards.Build(FretboardMeasures.Library);
    private readonly SceneObject _diagramFrame;
    private readonly SceneObject _failure;
    private readonly SceneObject _controls;
    private Action? _retry;
    private bool _allowsSubtitles = true;

    /// <summary>The URL at which the video was opened. When the lesson is done, the learner may have left that
    /// page.</summary>
    private string _openedUrl = "";
    private bool _isLessonReported;

    public TirroVideoViewContent(bool isOfSong = false)
    {
        var top = isOfSong ? TabsHeight : 0;
        // The tabs are placed as on the song's other pages, with the title above them.
        var side = isOfSong ? SongTabs.LargeWindowLeft : PageFrame.WideMargin;
        _player = new(
            isIdle: () => Value.PlayerType == PlayerType.Chords && _chords?.ButtonCount == 0,
            hasSubtitles: () => _allowsSubtitles, top, side);
        RectNode noteAboveControls = new()
        {
            Anchor = Vector2.Zero, Pivot = Vector2.Zero, Position = new(side, LessonPlayer.WideHeight + 12),
            SizeDelta = new(NoteWidth, 0),
        };
        _titles = new(
            Close, Anchored.TopLeft(side, 24, 200, 52),
            isOfSong ? Anchored.TopLeft(PageFrame.Margin, 4, 200, 44) : Anchored.TopLeft(side, 24, 200, 52),
            // Below a song's title are its tabs, and in a low window also its chords. In other videos, a low window has
            // the name of the chord there.
            isOfSong ? noteAboveControls : Anchored.TopLeft(side, 84, NoteWidth, 0), noteAboveControls);
        _nextCards =
        [
            TirroNextVideo.Build(Anchored.Top(NextCardHeight, LessonPlayer.ContentTop, PageFrame.Margin), new(96, 72)),
            TirroNextVideo.Build(Anchored.TopRight(side, 24, 312, 72), new(76, 56)),
        ];
        _chords = ChordButtons.Build(OnChordButtonPressed);
        var chordsRect = Anchored.Top(116, LessonPlayer.ContentTop + top, PageFrame.Margin);
        _chords.Object.Add(chordsRect);
        // On a wide page, a song's chords have space beside the video, below the tabs. Elsewhere they lie on the right
        // of the video, which shows the name of the chord on the left.
        _chords.Object.Add(isOfSong
            ? Responsive.Layouts(
                chordsRect, Anchored.TopLeft(PageFrame.Margin, SongTabs.LowWindowBottom + 12, 144, 200),
                Anchored.TopLeft(side, SongTabs.LargeWindowBottom + 12, 144, 400))
            : Responsive.Layouts(
                chordsRect, Anchored.TopRight(PageFrame.Margin, 8, 144, 400), Anchored.TopRight(side, 24, 144, 400)));
        _diagramFrame = new("Diagram", active: false)
        {
            RectNode.Fill(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            new SceneObject("Room") { Anchored.Inside(20, 16, 20, 16), _diagram.Object },
        };
        _diagram.Object.Add(new FillScaled());
        _controls = new SceneObject("Controls") { RectNode.Fill() }.With(
            _titles.Object, BuildForOrientation(true, _nextCards[0].Object),
            BuildForOrientation(false, _nextCards[1].Object), _chords.Object, _player.Object);
        if (isOfSong)
            _controls.Add(SongTabs.Build(2));
        var animator = _controls.Fade(0.2f, 0.2f);
        _fader = new()
        {
            Player = _player.Controls.Player, SimpleAnimator = animator, CanvasGroup = _controls.GetOrAdd<Group>(),
            OtherAnimator = _player.CaptionAnimator,
        };
        _failure = new SceneObject("Failure", active: false) { Anchored.Top(309, PageFrame.TitleHeight + top) }.With(
            Parts.Text("Could not load video.", "Body 1", Anchored.Middle(300, 30, y: 40),
                align: HorizontalAlignment.Center),
            Buttons.Primary("Try again", TryAgain, Anchored.Middle(200, Buttons.Height, y: -20)));
        BuildPage(PageFrame.TitleHeight + top, isOfSong);
        _player.Controls.OnVideoButtonsClicked.AddListener(_fader.VideoButtonClicked);
        _player.Controls.OnVideoEventReceived.AddListener(OnVideoEvent);
        _player.Controls.OnVideoPaused.AddListener(() => OnVideoPaused.Raise(Value.Current));
    }

    public SceneEvent<LessonInfo, MediaEvent> OnVideoEventReceived { get; } = new();

    public SceneEvent<LessonInfo> OnVideoChanged { get; } = new();

    public SceneEvent<LessonInfo> OnVideoPaused { get; } = new();

    public void Pause() => _player.Controls.Pause();

    /// <summary>Returns to the beginning and toggles playing: a video that has ended plays again, one that was playing
    /// pauses.</summary>
    public void RewindAndPause()
    {
        _player.Controls.Rewind01(0);
        StartRoutine(Press());

        IEnumerator<Wait> Press()
        {
            yield return Wait.Seconds(SeekSeconds);
            _player.Controls.OnPlay();
        }
    }

    /// <summary>Reports the lesson as done, once. It doesn't wait for the end, since the learner may leave at any
    /// moment.</summary>
    public void ScheduleVideoProgression()
    {
        if (_isLessonReported)
            return;
        _isLessonReported = true;
        SceneData.OnCompleteVideoContent.Raise(_openedUrl);
    }

    public void Close() => SceneData.OnClose.Raise();

    public void OnChordButtonPressed(string? chord)
    {
        OnVideoChanged.Raise(Value.Current);
        PlaySelectedChord(chord);
    }

    /// <summary>Shows the video of a chord, or its diagram if there is none.</summary>
    public void PlaySelectedChord(string? chord)
    {
        if (string.IsNullOrEmpty(chord))
        {
            ShowDiagram(false);
            return;
        }

        var info = _chords.GetCurrentChordInfo(chord);
        ShowDiagram(string.IsNullOrEmpty(info.videoUrl));
        _titles.Text = ChordNames.GetPrintedName(chord) + " Chord";
        if (_diagramFrame.Active)
        {
            _player.Controls.Close();
            _diagram.SetChord(chord, false);
        }
        else
        {
            Open(info.videoUrl);
        }
    }

    /// <summary>Shows that the video can't be loaded, with a button to try again.</summary>
    private void ShowFailure(Action retry)
    {
        _retry = retry;
        _failure.Active = true;
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        // Kept in a field, since the scene's data are gone before the page is destroyed.
        _allowsSubtitles = SceneData.AllowSubtitleVisibility;
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(VideoInstrumentNote.Text, _ => ShowNote());
    }

    protected override void StartStep()
    {
        base.StartStep();
        _fader.ShowImmediate();
    }

    protected override void ModelDidUpdate(TirroVideoViewModelData newValue)
    {
        base.ModelDidUpdate(newValue);
        _chords.Object.Active = newValue.PlayerType == PlayerType.Chords;
        if (newValue.PlayerType is PlayerType.Playlist or PlayerType.Vimeo)
            LoadLesson(newValue);
        else if (newValue.PlayerType == PlayerType.Chords)
            LoadChords(newValue.ChordList).LogErrors();
        else if (newValue.Retry is { } retry)
            ShowFailure(retry);
    }

    protected override void UpdateStep()
    {
        base.UpdateStep();
        // Positions passed while seeking don't count.
        if (!_player.Controls.Player.IsPlaying)
            return;
        NoticeQueue.MarkPlaying();
        if (_player.Controls.Progress >= SceneData.VideoCompletionThreshold)
            ScheduleVideoProgression();
    }

    private static SceneObject BuildForOrientation(bool isUpright, SceneObject content) => new SceneObject("Turning")
    {
        RectNode.Fill(), isUpright ? new DisableOnLandscape() : new DisableOnPortrait(),
    }.With(content);

    private void BuildPage(float top, bool isOfSong)
    {
        RectNode video = RectNode.Fill();
        SceneObject upright = new("Upright") { Anchored.Top(309, top) };
        SceneObject wide = new("Wide") { RectNode.Fill() };
        SceneObject darkBackground = new("Night", active: false)
        {
            RectNode.Fill(), new RoundedImage { Colour = Theme.Colour("wood/900") },
        };
        SceneObject page = new("Lesson")
        {
            RectNode.Fill(), new SleepBlocker { IsInUse = static () => NoticeQueue.IsPlaying },
        };
        upright.Add(new SceneObject("Video")
        {
            video, new SceneObject("Screen")
            {
                _player.Controls.Player.Screen!,
                new Button { IsPointerOnly = true, Clicked = { _fader.OnBackgroundClicked } },
            },
            _diagramFrame,
        });
        page.Add(this);
        page.Add(_fader);
        page.Add(new TirroVideoLandscapeHandler
        {
            Video = video, PortraitParent = upright, LandscapeParent = wide, ResizeTarget = page, Fader = _fader,
            EnableOnLandscape = [darkBackground],
            OnPortrait = { () => SetLayout(isWide: false) }, OnLandscape = { () => SetLayout(isWide: true) },
        });
        var captions = isOfSong
            ? new SceneObject("Video area") { RectNode.Fill(), new VideoArea(), _player.Captions } : _player.Captions;
        page.With(PageFrame.Background(), darkBackground, upright, wide, _failure, _controls, captions);

        void SetLayout(bool isWide)
        {
            _player.SetLayout(isWide);
            _failure.GetBelow<TextLabel>(withInactive: true)?.Colour =
                Theme.Colour(isWide ? "white/default" : "text-secondary");
            // The tabs of a song lie on the left, beside the video.
            var isBesideTabs = isWide && isOfSong;
            var screen = _player.Controls.Player.Screen!;
            screen.AlignX = isBesideTabs ? 1 : 0.5f;
            screen.LeftMargin = isBesideTabs ? TabsWidth : 0;
        }
    }

    private void LoadLesson(TirroVideoViewModelData lessons)
    {
        ShowDiagram(false);
        _titles.Text = lessons.Current.Text;
        foreach (var next in _nextCards)
            next.Info = lessons.Current.Text.Length > 0 ? lessons.Next : new();
        var hasNext = _nextCards[0].Object.Active;
        _player.GetContentHeight = _ => hasNext ? NextCardHeight : 0;
        Open(lessons.Current.VideoUrl);
    }

    private async Task LoadChords(IReadOnlyList<string> chords)
    {
        foreach (var next in _nextCards)
            next.Info = new();
        _chords.Provider = SceneData.ChordInfoProvider;
        _chords.ShowButtons(chords);
        _player.GetContentHeight = width => ChordButtons.GetHeight(_chords.ButtonCount, width - 2 * PageFrame.Margin);
        var configuration = await ServiceManager.DependOn<IContentConfiguration>(typeof(TirroVideoViewContent));
        var shapes = await configuration.ReadChords(
            CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning);
        if (!Exists)
            return;
        _diagram.FretboardFingering = shapes;
        _chords.SelectFirst();
    }

    private void Open(string? video)
    {
        _openedUrl = RouterSingleton.CurrentUrl;
        _isLessonReported = false;
        _failure.Active = false;
        _player.Controls.PlayLessonVideo(video, SceneData.PlayVideoByDefault);
    }

    private void ShowDiagram(bool isShown)
    {
        _diagramFrame.Active = isShown;
        _player.Object.Active = !isShown;
        _fader.SetFadeAllowed(!isShown);
        ShowNote();
    }

    /// <summary>Shows the note on the ukulele in the video. Diagrams fit the learner's own one.</summary>
    private void ShowNote() => _titles.Note = _diagramFrame.Active ? "" : VideoInstrumentNote.Text.Value;

    private void OnVideoEvent(MediaEvent kind)
    {
        OnVideoEventReceived.Raise(Value.Current, kind);
        if (kind == MediaEvent.LoadFailed)
            ShowFailure(_player.Controls.OnPlay);
        else if (kind == MediaEvent.ReadyToPlay)
            _failure.Active = false;
        else if (kind == MediaEvent.Finished)
            FinishVideo();
    }

    private void FinishVideo()
    {
        _fader.VideoButtonClicked();
        ScheduleVideoProgression();
        // Only lessons of a module have an end screen.
        if (ActivityUrl.Parse(_openedUrl) is { Collection: null } or { Playlist: not null })
            return;
        var ending = SceneData.EndScreen with { Description = Value.Current.Text };
        if (_player.Controls.WatchedShare < MinWatchedShare)
            ending = ending with { Title = "That's the end", IsPraise = false };
        StreakManager.ShowEndScreenPopup(ending, _openedUrl, null, _ => RewindAndPause()).LogErrors();
    }

    private void TryAgain()
    {
        _failure.Active = false;
        _retry?.Invoke();
    }

    /// <summary>Covers the right part of a wide page, in which the video lies beside a song's tabs.</summary>
    private sealed class VideoArea : Component, ISizeListener
    {
        private const float AspectRatio = 4f / 3;

        public void SizeChanged()
        {
            if (Object.Parent?.Get<RectNode>() is not { } page)
                return;
            var left = page.Width > page.Height ? Math.Max(TabsWidth, page.Width - AspectRatio * page.Height) : 0;
            Rect.SetOffsets(new(left, 0), Vector2.Zero);
        }

        protected override void EnableStep() => SizeChanged();
    }
}
