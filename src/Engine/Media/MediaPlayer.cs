namespace Engine;

/// <summary>Plays songs and videos from the web and from the packaged content. Its time is the position of the sound
/// that is heard now.</summary>
public sealed partial class MediaPlayer : Behaviour, ISoundPlayer
{
    private MediaSound? _sound;
    private MediaVoice? _voice;

    /// <summary>Incremented when an item is opened or closed, so that late results for earlier ones are
    /// dropped.</summary>
    private int _itemVersion;

    private float _volume = 1;
    private float _rate = 1;
    private bool _isLooping;
    private bool _isMuted;

    /// <summary>Raised on the main thread, but never during a call to the player.</summary>
    public SceneEvent<MediaEvent> EventRaised { get; init; } = [];

    public bool CanPlay => _sound is not null;

    public bool IsPlaying { get; private set; }

    public bool IsSeeking { get; private set; }

    /// <summary>The position that is heard now, in seconds.</summary>
    public double Time => _sound?.GetHeardSeconds(Stage.Running.Mixer.HeardFrame) ?? 0;

    /// <summary>The length in seconds, or NaN until it is known.</summary>
    public double Duration => _sound?.Duration ?? double.NaN;

    public bool IsLooping
    {
        get => _isLooping;
        set
        {
            _isLooping = value;
            _sound?.IsLooping = value;
        }
    }

    public float Volume
    {
        get => _volume;
        set
        {
            _volume = Math.Clamp(value, 0, 1);
            _voice?.Volume = EffectiveVolume;
        }
    }

    public bool IsMuted
    {
        get => _isMuted;
        set
        {
            _isMuted = value;
            _voice?.Volume = EffectiveVolume;
        }
    }

    /// <summary>The speed, from 0.1 to 3. It doesn't change the pitch.</summary>
    public float Rate
    {
        get => _rate;
        set
        {
            _rate = Math.Clamp(value, 0.1f, 3);
            _voice?.Speed = _rate;
        }
    }

    private float EffectiveVolume => _isMuted ? 0 : _volume;

    /// <summary>Opens a song or video, and closes the previous one.</summary>
    /// <param name="source">An https URL, or the path of a packaged file.</param>
    /// <param name="plays">Whether to play it as soon as it is ready.</param>
    public void Open(string source, bool plays = false)
    {
        Close();
        Load(source, plays, _itemVersion).LogErrors();
    }

    public void Close()
    {
        _itemVersion++;
        if (_sound is null)
            return;
        Unload();
        MainThread.Post(() => EventRaised.Raise(MediaEvent.Closing));
    }

    public void Play()
    {
        if (_sound is null || IsPlaying)
            return;
        IsPlaying = true;
        Start(_sound);
        PostEvent(MediaEvent.Started);
    }

    public void Pause()
    {
        IsPlaying = false;
        _voice?.Stop();
        _voice = null;
    }

    public void Stop()
    {
        Pause();
        Seek(0);
    }

    /// <summary>Goes to this time, exact to the sample.</summary>
    public void Seek(double seconds)
    {
        if (_sound is null)
            return;
        IsSeeking = true;
        PostEvent(MediaEvent.SeekingStarted);
        _sound.Seek(double.IsFinite(seconds) ? seconds : 0);
    }

    protected internal override void UpdateStep()
    {
        if (_sound is null)
            return;
        ShowPicture();
        UpdateSubtitle();
        if (!IsPlaying || IsSeeking || _sound.HasFailed || _voice is not { IsOver: true })
            return;
        if (!_sound.IsOver)
        {
            // The item was rewound or set to loop just after its last block was played.
            Start(_sound);
            return;
        }

        if (!_sound.HasEndBeenHeard(Stage.Running.Mixer.HeardFrame))
            return;
        IsPlaying = false;
        _voice = null;
        PostEvent(MediaEvent.Finished);
    }

    protected internal override void DestroyStep() => Close();

    private void Start(MediaSound sound)
    {
        var mixer = Stage.Running.Mixer;
        _voice = new MediaVoice(sound, mixer) { Volume = EffectiveVolume, Speed = _rate };
        mixer.Start(_voice);
    }

    private async Task Load(string source, bool plays, int itemVersion)
    {
        var stage = Stage.Running;
        stage.OpeningMediaCount++;
        try
        {
            var stream = await Stage.Running.OpenMedia(source);
            var file = await Task.Run(() => SoundFile.Open(stream));
            var subtitles = file is VideoFile ? await FindSubtitles(source) : null;
            if (itemVersion != _itemVersion)
            {
                file.Dispose();
                return;
            }

            _sound = new MediaSound(
                file, () => PostForItem(itemVersion, EndSeek), error => PostForItem(itemVersion, () => Fail(error)))
            {
                IsLooping = _isLooping,
            };
            ShowVideo(file as VideoFile, subtitles);
            PostEvent(MediaEvent.ReadyToPlay);
            if (plays)
                Play();
        }
        catch (Exception error)
        {
            Log.Warning($"[Media] {source} can't be opened: {error.Message}");
            if (itemVersion == _itemVersion)
                PostEvent(MediaEvent.LoadFailed);
        }
        finally
        {
            stage.OpeningMediaCount--;
        }
    }

    private void EndSeek()
    {
        // Another seek may have begun meanwhile, which has its own end.
        if (_sound is not { IsSeeking: false })
            return;
        IsSeeking = false;
        EventRaised.Raise(MediaEvent.SeekingFinished);
    }

    private void Fail(Exception error)
    {
        Log.Warning($"[Media] Decoding has failed: {error.Message}");
        Unload();
        EventRaised.Raise(MediaEvent.DecodeFailed);
    }

    private void Unload()
    {
        Pause();
        IsSeeking = false;
        ClearVideo();
        _sound?.Dispose();
        _sound = null;
    }

    private void PostEvent(MediaEvent mediaEvent) => PostForItem(_itemVersion, () => EventRaised.Raise(mediaEvent));

    /// <summary>Posts an action to the main thread, which is dropped if another item is open by then.</summary>
    private void PostForItem(int itemVersion, Action action) => MainThread.Post(() =>
    {
        if (itemVersion == _itemVersion)
            action();
    });
}
