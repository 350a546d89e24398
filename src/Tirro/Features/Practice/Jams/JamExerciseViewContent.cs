using Modules.Audio;
using Tirro.Learn;
using Tirro.Shell;
using Tirro.Streak;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The content of the jam page, on which the learner plays along with backing tracks, one at a time.</summary>
internal sealed class JamExerciseViewContent : JamExerciseLink.Content
{
    private const float Gap = 12;
    private const float RowGap = 40;
    private const float RowGapOfThreeTracks = 64;

    /// <summary>With more tracks than this, every second one is shifted down by half a row.</summary>
    private const int ShiftRowAfterItemCount = 2;

    /// <summary>The learner must play along for this long for the jam to count.</summary>
    private const float MinJamSeconds = 30;

    private readonly SoundSource _audioSource = new() { IsLooping = true };
    private readonly TextLabel _title =
        Parts.Label("", "Title 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
    private readonly TextLabel _message = Parts.Label("", "Body 1", align: HorizontalAlignment.Center);
    private readonly RectNode _tracksRect = Anchored.Middle(0, 0);
    private readonly GridGroup _grid = new() { CellSize = new(JamExerciseClip.Width, JamExerciseClip.Height) };
    private readonly SceneObject _tracks;
    private readonly SceneObject _done;
    private readonly JamGuide _guide;
    private readonly JamLayout _layout;
    private SceneObject? _jamList;
    private JamExerciseClip[] _clips = [];
    private JamExerciseDefinition _exercise = new(null, []);

    /// <summary>The full URL with which the page was opened, including its lesson.</summary>
    private string _url = "";

    /// <summary>The index of the track that has loaded; null if none has.</summary>
    private int? _loadedTrack;

    /// <summary>The index of the track that the learner has started, which may still be loading; null during a
    /// pause.</summary>
    private int? _chosenTrack;
    private float _jammedSeconds;
    private bool _isInaudible;

    /// <summary>The index of the track that the learner has started last; null if none.</summary>
    private int? _latestTrack;

    public JamExerciseViewContent()
    {
        _tracks = new("Tracks") { _tracksRect, _grid, new FillScaled { MaxScale = JamLayout.MaxScale } };
        _guide = new(_audioSource);
        _guide.ChordChanged += ShowChord;
        _layout = new(_guide.Object);
        _done = Buttons.Primary("Done", EndPractice, Anchored.Bottom(Buttons.Height, 28, PageFrame.Margin))
            .With(new MaxFormWidth()).With(new PageFooter());
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, _layout, _audioSource,
            new SleepBlocker { IsInUse = static () => NoticeQueue.IsPlaying }, PageFrame.Background(),
            PageFrame.TitleBar("", RouterSingleton.GoBack),
            new SceneObject("Name") { Anchored.Top(PageFrame.TitleHeight, 0, 60), _title },
            new SceneObject("Tracks area") { _layout.Tracks, _tracks }, _layout.Guide, _done,
            new SceneObject("What to do") { Anchored.Top(24, 64, PageFrame.Margin), _message },
        };
    }

    /// <summary>Plays a track, from where it was paused or from the beginning.</summary>
    public void Play(int index)
    {
        _chosenTrack = _latestTrack = index;
        _layout.ShowGuide(true);
        ShowPlaying(index);
        if (_loadedTrack == index)
            _audioSource.Play();
        else
            LoadTrack(index).LogErrors();
    }

    /// <summary>Pauses the track. One that is still counted in starts from its beginning the next time.</summary>
    public void Pause()
    {
        _chosenTrack = null;
        if (!_guide.Pause())
            _loadedTrack = null;
        ShowPlaying(null);
    }

    /// <summary>Shows the end screen. A short jam lets the learner continue in the lessons, but doesn't count. There is
    /// no praise, since the microphone doesn't listen here.</summary>
    public void EndPractice()
    {
        Pause();
        var hasJammed = _jammedSeconds >= MinJamSeconds;
        // A learner who hasn't chosen any track can't go on to the next lesson.
        Action<string>? onEnded = hasJammed || _latestTrack is null ? null : SceneData.OnLeftEarly.Raise;
        EndScreenConfig ending = new()
        {
            Title = "Jam", Icon = "jam", IsPraise = false,
            Description = Describe(hasJammed),
            ResumeButtonText = _jammedSeconds > 0 ? "Play it again" : "Back to the band",
        };
        StreakManager.ShowEndScreenPopup(ending, _url, onEnded, _ => PlayAgain()).LogErrors();
    }

    protected override void UpdateStep()
    {
        if (!_audioSource.IsPlaying || _isInaudible)
            return;
        NoticeQueue.MarkPlaying();
        var isShort = _jammedSeconds < MinJamSeconds;
        _jammedSeconds += Stage.Running.Clock.Delta;
        // Counts it right away, since the learner may leave at any moment.
        if (isShort && _jammedSeconds >= MinJamSeconds)
            SceneData.OnExerciseCompleted.Raise(_url);
    }

    protected override void StartStep()
    {
        base.StartStep();
        if (LayoutManager.Instance is { } layout)
            SubscribeUntilDestroy(layout.Orientation, _ => SetGridLayout());
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        Stage.Running.SoundDevicesChanged += ShowMessage;
        ShowMessage();
        if (AudioRouting.Instance is { } routes)
            SubscribeUntilDisable(routes.OnDeviceUnplugged, Pause);
        if (TirroLogic.Instance is { } logic)
            SubscribeUntilDisable(logic.LoginOnAnotherDevice, Pause);
    }

    protected override void DisableStep()
    {
        Stage.Running.SoundDevicesChanged -= ShowMessage;
        base.DisableStep();
    }

    protected override void OnEnterBackground() => Pause();

    protected override void ModelDidUpdate(JamExerciseViewModel newValue)
    {
        base.ModelDidUpdate(newValue);
        _exercise = ParseExerciseFromUrl(newValue.UrlPath);
        _url = RouterSingleton.CurrentUrl;
        RenderUI();
    }

    /// <summary>Plays the last track from its beginning.</summary>
    private void PlayAgain()
    {
        if (_latestTrack is not { } track)
            return;
        // So that it counts again.
        if (_jammedSeconds >= MinJamSeconds)
            _jammedSeconds = 0;
        _loadedTrack = null;
        Play(track);
    }

    private string Describe(bool hasJammed)
    {
        if (hasJammed)
            return $"That was \"{_exercise.ExerciseId}\". Did your strum go with the band?";
        if (_jammedSeconds > 0)
            return "The band had only just begun. It plays as long as you like.";
        if (_latestTrack is not null)
            return SoundProblem.Message ?? "The band had hardly begun. It plays as long as you like.";
        return "The band is still waiting. Pick a track, and it begins.";
    }

    /// <summary>Finds the jam by the last part of the URL, or by the link of the lesson there.</summary>
    private JamExerciseDefinition ParseExerciseFromUrl(string url)
    {
        var lesson = ActivityDataManager.Instance?.GetNodeWithKey(url) ?? JsonNode.Missing;
        var id = lesson.Exists ? Url.Parse(lesson["link"].AsText).File : Url.Parse(url).File;
        return SceneData.JamExerciseProvider.GetExercise(Uri.UnescapeDataString(id ?? ""));
    }

    private void RenderUI()
    {
        _guide.Clear();
        _audioSource.Clip = null;
        _layout.ShowGuide(false);
        _loadedTrack = null;
        _chosenTrack = null;
        _jammedSeconds = 0;
        _latestTrack = null;
        _tracks.DestroyChildren();
        _clips =
        [
            .. _exercise.ExerciseClips.Select((clip, i) => new JamExerciseClip(clip, () => Play(i), Pause)),
        ];
        _tracks.With(_clips.Select(static clip => clip.Object));
        ShowPlaying(null);
        _title.Text = _exercise.ExerciseId ?? "Which jam?";
        ShowMessage();
        _done.Active = _guide.Object.Active = _clips.Length > 0;
        if (_clips.Length == 0 && _jamList is null)
        {
            _jamList = BuildJamList();
            Object.Add(_jamList);
        }

        _jamList?.Active = _clips.Length == 0;
        SetGridLayout();
    }

    /// <summary>Shows the instructions, or why no sound is heard.</summary>
    private void ShowMessage()
    {
        var problem = SoundProblem.Message;
        _isInaudible = problem is not null;
        _message.Text = problem ?? (_clips.Length > 0
            ? "Pick a track and play along." : "Each has a little band that waits for you.");
    }

    /// <summary>Builds a list of all jams, for links that name none.</summary>
    private SceneObject BuildJamList() => PageFrame.Column(
        106, 24, 12, SceneData.JamExerciseProvider.Exercises.Select(static jam => JamCard.Build(
            jam, () => RouterSingleton.PushUrl(JamPage.PageUrl + jam.ExerciseId))));

    private void ShowPlaying(int? index)
    {
        for (var i = 0; i < _clips.Length; i++)
        {
            _clips[i].SetSprite(i == index);
            _clips[i].IsPlayedBySpace = i == (_latestTrack ?? 0);
            _clips[i].ShowChord(null);
        }
    }

    private void ShowChord(int index)
    {
        if (_chosenTrack is { } playing)
            _clips[playing].ShowChord(index);
    }

    private void SetGridLayout()
    {
        if (LayoutManager.Instance is null || LayoutManager.IsPortrait)
            SetGridLayoutPortrait();
        else
            SetGridLayoutLandscape();
    }

    private void SetGridLayoutPortrait() => SetGridLayout(2, isStaggered: _clips.Length > ShiftRowAfterItemCount);

    private void SetGridLayoutLandscape() => SetGridLayout(Math.Max(1, _clips.Length), isStaggered: false);

    private void SetGridLayout(int columns, bool isStaggered)
    {
        var count = _clips.Length;
        _grid.Columns = columns;
        _grid.Spacing = new(Gap, count == 3 ? RowGapOfThreeTracks : RowGap);
        var step = JamExerciseClip.Height + _grid.Spacing.Y;
        var shift = isStaggered ? step / 2 : 0;
        for (var i = 1; i < count; i += 2)
            _clips[i].ShiftDown(shift);
        // If the number of tracks is odd, the last one isn't shifted, and the grid isn't higher.
        var rows = (count + columns - 1) / columns;
        _layout.TracksSize = _tracksRect.SizeDelta = new(
            columns * (JamExerciseClip.Width + Gap) - Gap,
            rows * step - _grid.Spacing.Y + (count % 2 == 0 ? shift : 0));
    }

    private async Task LoadTrack(int index)
    {
        _guide.Clear();
        _loadedTrack = null;
        var exercise = _exercise;
        var clip = await exercise.ExerciseClips[index].Read();
        // The learner may have chosen another track meanwhile, or paused.
        if (!Exists || _exercise != exercise || _chosenTrack != index)
            return;
        _audioSource.Clip = clip;
        _loadedTrack = index;
        _guide.Begin(exercise.ExerciseClips[index]);
    }
}
