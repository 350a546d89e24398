namespace Engine;

/// <summary>Plays clips. It stops when its object is deactivated.</summary>
public sealed class SoundSource : Component, ISoundPlayer
{
    private const float MinPitch = 0.1f;
    private const float MaxPitch = 3;

    private readonly List<(ClipVoice Voice, float Volume)> _oneShots = [];
    private ClipVoice? _voice;
    private SoundClip? _clip;
    private double _position;
    private float _volume = 1;
    private float _pitch = 1;
    private bool _isLooping;
    private bool _isMuted;
    private MixerGroup? _group;

    /// <summary>The clip. Setting another one stops the current one.</summary>
    public SoundClip? Clip
    {
        get => _clip;
        set
        {
            if (_clip == value)
                return;
            Stop();
            _clip = value;
        }
    }

    public bool IsLooping
    {
        get => _isLooping;
        set
        {
            _isLooping = value;
            _voice?.IsLooping = value;
        }
    }

    public float Volume
    {
        get => _volume;
        set
        {
            _volume = Math.Clamp(value, 0, 1);
            ApplySettings();
        }
    }

    /// <summary>The speed, which also changes the pitch, from 0.1 to 3.</summary>
    public float Pitch
    {
        get => _pitch;
        set
        {
            _pitch = Math.Clamp(value, MinPitch, MaxPitch);
            ApplySettings();
        }
    }

    public bool IsMuted
    {
        get => _isMuted;
        set
        {
            _isMuted = value;
            ApplySettings();
        }
    }

    public MixerGroup? Group
    {
        get => _group;
        set
        {
            _group = value;
            ApplySettings();
        }
    }

    public bool IsPlaying => _voice is { IsOver: false };

    /// <summary>The position that is heard now, in seconds.</summary>
    public double Time
    {
        get => _clip is null ? 0 : Position / _clip.Rate;
        set
        {
            if (_clip is null)
                return;
            var position = Math.Clamp(value * _clip.Rate, 0, _clip.Frames - 1);
            if (IsPlaying)
            {
                _voice?.Seek(position);
                return;
            }

            _voice = null;
            _position = position;
        }
    }

    private double Position =>
        _voice is null ? _position : _voice.IsOver ? 0 : _voice.GetHeardPosition(Stage.Running.Mixer.HeardFrame);

    /// <summary>Plays from the beginning, or from where it was paused or set.</summary>
    public void Play() => PlayIn(0);

    /// <summary>Plays this many seconds after the current frame, or a little later if the device's delay is
    /// longer.</summary>
    public void PlayIn(double seconds)
    {
        if (CreateVoice() is { } voice)
            Stage.Running.Mixer.Start(voice, seconds);
    }

    /// <summary>Plays this many seconds after the other sounds that are started in this frame. The distance stays exact
    /// even if the device starts late.</summary>
    public void PlayAfterOthers(double seconds)
    {
        if (CreateVoice() is { } voice)
            Stage.Running.Mixer.StartAfterOthers(voice, seconds);
    }

    private ClipVoice? CreateVoice()
    {
        if (_clip is null || !ActiveAndEnabled)
            return null;
        if (IsPlaying)
            _position = 0;
        _voice?.Stop();
        _voice = new ClipVoice(_clip, _position, _isLooping);
        _position = 0;
        ApplySettings();
        return _voice;
    }

    public void Pause()
    {
        if (!IsPlaying)
            return;
        _position = Position;
        _voice?.Stop();
        _voice = null;
    }

    public void Stop()
    {
        foreach (var (voice, _) in _oneShots)
            voice.Stop();
        _oneShots.Clear();
        _voice?.Stop();
        _voice = null;
        _position = 0;
    }

    /// <summary>Plays a clip in addition to the current one.</summary>
    public void PlayOnce(SoundClip clip, float volume = 1)
    {
        if (!ActiveAndEnabled)
            return;
        _oneShots.RemoveAll(static o => o.Voice.IsOver);
        ClipVoice voice = new(clip, 0, false);
        _oneShots.Add((voice, volume));
        ApplySettings();
        Stage.Running.Mixer.Start(voice);
    }

    protected internal override void DisableStep() => Stop();

    private void ApplySettings()
    {
        if (_voice is not null)
            ApplySettings(_voice, 1);
        foreach (var (voice, volume) in _oneShots)
            ApplySettings(voice, volume);
    }

    private void ApplySettings(ClipVoice voice, float volume)
    {
        voice.Volume = _isMuted ? 0 : _volume * volume;
        voice.Speed = _pitch;
        voice.Group = _group;
    }
}
