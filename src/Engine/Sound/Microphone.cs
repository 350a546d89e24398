namespace Engine;

public interface IMicrophoneListener
{
    /// <summary>Mono samples at `Microphone.Rate`, on the device's thread: take them and return.</summary>
    void Hear(ReadOnlySpan<float> samples);
}

/// <summary>One device for all listeners. It is open while somebody listens, the person has agreed, and the application
/// is not paused. One that is missing or taken is tried again every second, and one that gives no sound is opened
/// anew.</summary>
public sealed class Microphone
{
    /// <summary>Samples a second.</summary>
    public const int Rate = 44100;

    private const double RetryInterval = 1;

    /// <summary>Devices hand over their sound in blocks that are shorter than this.</summary>
    private const double MaxBlockSeconds = 0.3;

    /// <summary>A device may take its time to begin, wireless ones most of all.</summary>
    private const double SilenceTimeout = 3;

    /// <summary>It doubles so many times.</summary>
    private const int MaxDoublings = 4;

    /// <summary>Some fall silent by themselves while nobody plays.</summary>
    private const double MutedSeconds = 8;

    private readonly Stage _stage;
    private volatile IMicrophoneListener[] _listeners = [];
    private volatile bool _hasNewSound;
    private volatile bool _hasSignal;
    private int _openAttempt;
    private bool _isSilent;
    private double _openedAt;
    private double _heardAt = double.NegativeInfinity;

    internal Microphone(Stage stage)
    {
        _stage = stage;
        stage.PauseChanged += _ => Refresh();
        stage.MicrophoneConsent.Changed += _ => Refresh();
    }

    /// <summary>The state is another one.</summary>
    public event Action? Changed;

    public MicrophoneState State { get; private set; }

    /// <summary>The device is in use.</summary>
    public bool IsOpen { get; private set; }

    /// <summary>Sound comes in at this moment. What was heard before says nothing about now while it doesn't.</summary>
    public bool IsHearing => IsOpen && _stage.Clock.UnscaledTime - _heardAt < MaxBlockSeconds;

    /// <summary>When anything but complete silence came in for the last time, in unscaled seconds.</summary>
    public double LastSignalTime { get; private set; }

    public void Add(IMicrophoneListener listener)
    {
        if (_listeners.Contains(listener))
            return;
        _listeners = [.. _listeners, listener];
        Refresh();
    }

    public void Remove(IMicrophoneListener listener)
    {
        _listeners = [.. _listeners.Where(l => l != listener)];
        Refresh();
    }

    /// <summary>From the host's device. A listener that fails keeps no other from hearing.</summary>
    public void Hear(ReadOnlySpan<float> samples)
    {
        _hasNewSound = true;
        _hasSignal |= samples.ContainsAnyExcept(0);
        foreach (var listener in _listeners)
        {
            try
            {
                listener.Hear(samples);
            }
            catch (Exception error)
            {
                LogOutput.WriteException(error, "Microphone");
            }
        }
    }

    internal void BeginFrame()
    {
        var now = _stage.Clock.UnscaledTime;
        if (_hasNewSound)
        {
            _hasNewSound = false;
            _heardAt = now;
            _isSilent = false;
        }
        if (_hasSignal)
        {
            _hasSignal = false;
            LastSignalTime = now;
        }
        var silence = IsOpen ? now - Math.Max(_heardAt, _openedAt) : 0;
        _isSilent |= silence >= SilenceTimeout;
        // Opening one takes a moment, so that a machine on which none is heard is asked less and less.
        if (silence >= SilenceTimeout * (1 << Math.Min(_openAttempt, MaxDoublings)))
            Retry();
        if (IsOpen)
        {
            ChangeState(_isSilent ? MicrophoneState.Busy
                : now - Math.Max(LastSignalTime, _openedAt) > MutedSeconds ? MicrophoneState.Muted : MicrophoneState.Open);
        }
        else if (State is MicrophoneState.Missing or MicrophoneState.Busy && now >= _openedAt + RetryInterval)
            Refresh();
    }

    /// <summary>The open device is gone; another one may take its place.</summary>
    internal void Reopen()
    {
        _openAttempt = 0;
        _isSilent = false;
        Close();
        Refresh();
    }

    internal void Refresh()
    {
        var isWanted = _listeners.Length > 0 && !_stage.IsPaused;
        if (isWanted && _stage.MicrophoneConsent.IsGiven)
        {
            if (!IsOpen)
                Open();
            return;
        }

        Close();
        ChangeState(isWanted ? MicrophoneState.Refused : MicrophoneState.Off);
    }

    private void Retry()
    {
        _openAttempt++;
        Close();
        Open();
    }

    private void Open()
    {
        _openedAt = _stage.Clock.UnscaledTime;
        // Some systems open one that isn't there, and nothing ever comes from it.
        IsOpen = IsThere() && _stage.Host.OpenMicrophone(_openAttempt);
        if (!IsOpen)
            _openAttempt = 0;
        // Others name one until it is to be opened.
        ChangeState(IsOpen && !_isSilent ? MicrophoneState.Open : IsThere() ? MicrophoneState.Busy : MicrophoneState.Missing);

        bool IsThere() => _stage.Host.MicrophoneNames.Count > 0;
    }

    private void Close()
    {
        if (!IsOpen)
            return;
        IsOpen = false;
        _stage.Host.CloseMicrophone();
    }

    private void ChangeState(MicrophoneState state)
    {
        if (State == state)
            return;
        State = state;
        if (state is MicrophoneState.Missing or MicrophoneState.Busy or MicrophoneState.Muted)
            Log.Warning($"[Microphone] Nothing is heard: {state}.");
        Changed?.Invoke();
    }
}
