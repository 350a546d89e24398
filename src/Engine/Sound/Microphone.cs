namespace Engine;

/// <summary>Receives the microphone's samples while it is added to the <see cref="Microphone"/>.</summary>
public interface IMicrophoneListener
{
    /// <summary>Called with mono samples at <see cref="Microphone.Rate"/>, on the device's thread. Has to return
    /// quickly.</summary>
    void OnSamples(ReadOnlySpan<float> samples);
}

/// <summary>Shares one recording device between all listeners. The device is open while there is a listener, the user
/// has agreed, and the app isn't paused. A missing or busy device is tried again each second, and one that delivers no
/// samples is reopened.</summary>
public sealed class Microphone
{
    /// <summary>The sample rate in Hz.</summary>
    public const int Rate = 44100;

    private const double RetrySeconds = 1;

    /// <summary>The longest time between two blocks of a working device, in seconds.</summary>
    private const double MaxBlockSeconds = 0.3;

    /// <summary>The time in seconds after which a device that delivers no samples is reopened. Wireless devices start
    /// slowly.</summary>
    private const double SilenceTimeoutSeconds = 3;

    /// <summary>How many times <see cref="SilenceTimeoutSeconds"/> is doubled at most, while reopening doesn't
    /// help.</summary>
    private const int MaxDoublings = 4;

    /// <summary>The seconds after which samples that are all 0 count as muted. Some devices deliver such samples while
    /// nobody plays.</summary>
    private const double MutedSeconds = 8;

    private readonly Stage _stage;
    private volatile IMicrophoneListener[] _listeners = [];
    private volatile bool _hasNewSamples;
    private volatile bool _hasSignal;
    private int _openAttempt;
    private bool _isSilent;
    private double _openedTime;
    private double _lastBlockTime = double.NegativeInfinity;

    internal Microphone(Stage stage)
    {
        _stage = stage;
        stage.PauseChanged += _ => Refresh();
        stage.MicrophoneConsent.Changed += _ => Refresh();
    }

    /// <summary>Raised when the state has changed.</summary>
    public event Action? Changed;

    public MicrophoneState State { get; private set; }

    /// <summary>Whether the device is open.</summary>
    public bool IsOpen { get; private set; }

    /// <summary>Whether samples are arriving now. If not, results from earlier ones are out of date.</summary>
    public bool IsHearing => IsOpen && _stage.Clock.UnscaledTime - _lastBlockTime < MaxBlockSeconds;

    /// <summary>The last time, in unscaled seconds, at which there was anything but complete silence.</summary>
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

    /// <summary>Called by the host's device with new samples. A listener that throws doesn't affect the
    /// others.</summary>
    public void OnSamples(ReadOnlySpan<float> samples)
    {
        _hasNewSamples = true;
        _hasSignal |= samples.ContainsAnyExcept(0);
        foreach (var listener in _listeners)
        {
            try
            {
                listener.OnSamples(samples);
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
        if (_hasNewSamples)
        {
            _hasNewSamples = false;
            _lastBlockTime = now;
            _isSilent = false;
        }
        if (_hasSignal)
        {
            _hasSignal = false;
            LastSignalTime = now;
        }
        var silence = IsOpen ? now - Math.Max(_lastBlockTime, _openedTime) : 0;
        _isSilent |= silence >= SilenceTimeoutSeconds;
        // Opening takes a moment, so devices that stay silent are tried less and less often.
        if (silence >= SilenceTimeoutSeconds * (1 << Math.Min(_openAttempt, MaxDoublings)))
            ReopenSilentDevice();
        if (IsOpen)
        {
            ChangeState(_isSilent ? MicrophoneState.Busy
                : now - Math.Max(LastSignalTime, _openedTime) > MutedSeconds ? MicrophoneState.Muted
                : MicrophoneState.Open);
        }
        else if (State is (MicrophoneState.Missing or MicrophoneState.Busy) && now >= _openedTime + RetrySeconds)
        {
            Refresh();
        }
    }

    /// <summary>Called when the open device is gone. Opens another one, if there is any.</summary>
    internal void Reopen()
    {
        _openAttempt = 0;
        _isSilent = false;
        Close();
        Refresh();
    }

    /// <summary>Opens or closes the device, as the listeners, the user's consent and the pause require.</summary>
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

    private void ReopenSilentDevice()
    {
        _openAttempt++;
        Close();
        Open();
    }

    private void Open()
    {
        _openedTime = _stage.Clock.UnscaledTime;
        // Some systems open a missing device, which then never gives any samples.
        IsOpen = HasDevice() && _stage.Host.OpenMicrophone(_openAttempt);
        if (!IsOpen)
            _openAttempt = 0;
        // Others list a missing device until it is opened.
        ChangeState(
            IsOpen && !_isSilent ? MicrophoneState.Open : HasDevice() ? MicrophoneState.Busy : MicrophoneState.Missing);

        bool HasDevice() => _stage.Host.MicrophoneNames.Count > 0;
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
