using Orvo.UI.Visual;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Plays a tune, as often as the learner wants. Without a sound device, it waits until there is one.</summary>
internal sealed class ListenSlide : EarTrainingSlide
{
    private const float ButtonSize = 96;

    private readonly TextLabel _name;
    private readonly ProgressBar _clipProgressBar;
    private readonly SoundSource _audioSource = new();
    private bool _isWaitingForDevice;

    public ListenSlide() : this(
        BuildCentredText("", "Title 1"),
        Progress.Bar(Anchored.Bottom(Progress.Height, 24, 24), 0, "blue/400", Colour.White),
        new("Sound") { Anchored.Middle(ButtonSize, ButtonSize) })
    {
    }

    private ListenSlide(TextLabel name, SceneObject bar, SceneObject play)
        : base("Listen", name, WavePicture.WithFadingWaves(play, Theme.Colour("blue/400")).With(bar))
    {
        _name = name;
        _clipProgressBar = bar.GetOrAdd<ProgressBar>();
        play.Add(Buttons.Round("volume", PlayMelody, RectNode.Fill(), "white/default", "blue/400", 42));
        Player = new() { MelodySource = _audioSource, OnMelodyCompleted = { OnFinishedPlaying.Raise } };
        PlayerObject = new("Sound") { _audioSource, Player };
        SlidedInto.AddListener(PlayMelody);
        SlidedAway.AddListener(StopMelody);
    }

    public SceneEvent OnFinishedPlaying { get; } = new();

    public MelodyPlayer Player { get; }

    /// <summary>The object of the player. It isn't part of the slide, because it starts while the slide is still
    /// inactive.</summary>
    public SceneObject PlayerObject { get; }

    public MelodyClip? Melody
    {
        get;
        set
        {
            field = value;
            ShowName();
        }
    }

    public void PlayMelody()
    {
        StopMelody();
        _isWaitingForDevice = SoundProblem.Message is not null;
        if (_isWaitingForDevice)
            return;
        _audioSource.Clip = Melody?.Clip;
        Player.PlayMelody();
    }

    protected override void EnableStep()
    {
        Stage.Running.SoundDevicesChanged += OnSoundDevicesChanged;
        ShowName();
    }

    protected override void DisableStep() => Stage.Running.SoundDevicesChanged -= OnSoundDevicesChanged;

    protected override void UpdateStep()
    {
        if (_audioSource is { IsPlaying: true, Clip: { } clip })
            _clipProgressBar.Progress = (float)(100 * _audioSource.Time / clip.Duration);
    }

    /// <summary>Shows the tune's name, or why it can't be heard.</summary>
    private void ShowName() => _name.Text = SoundProblem.Message ?? Melody?.MelodyId ?? "";

    /// <summary>Plays the tune from its beginning if the lack of a sound device has prevented or interrupted
    /// it.</summary>
    private void OnSoundDevicesChanged()
    {
        ShowName();
        if (_isWaitingForDevice || _audioSource.IsPlaying && SoundProblem.Message is not null)
            PlayMelody();
    }

    private void StopMelody()
    {
        _isWaitingForDevice = false;
        Player.StopMelody();
    }
}
