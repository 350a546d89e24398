namespace Engine;

/// One device for all listeners. It is open while somebody listens, the person has agreed, and the application is
/// not paused.
public sealed class Microphone
{
    /// Samples a second.
    public const int Rate = 44100;

    private readonly Stage _stage;
    private volatile IMicrophoneListener[] _listeners = [];
    private bool _hasFailed;

    internal Microphone(Stage stage)
    {
        _stage = stage;
        stage.PauseChanged += _ => Refresh();
        stage.MicrophoneConsent.Changed += _ => Refresh();
    }

    /// The device has opened, closed or failed to open.
    public event Action? Changed;

    public bool IsOpen { get; private set; }

    public void Add(IMicrophoneListener listener)
    {
        if (_listeners.Contains(listener))
            return;
        _listeners = [.. _listeners, listener];
        _hasFailed = false;
        Refresh();
    }

    public void Remove(IMicrophoneListener listener)
    {
        _listeners = [.. _listeners.Where(l => l != listener)];
        Refresh();
    }

    /// From the host's device. A listener that fails keeps no other from hearing.
    public void Hear(ReadOnlySpan<float> samples)
    {
        foreach (var listener in _listeners)
            try
            {
                listener.Hear(samples);
            }
            catch (Exception error)
            {
                LogOutput.WriteException(error, "Microphone");
            }
    }

    /// Another device has come or gone: one that would not open may do so now.
    internal void TryAgain()
    {
        _hasFailed = false;
        Refresh();
    }

    private void Refresh()
    {
        var wanted = _listeners.Length > 0 && _stage.MicrophoneConsent.IsGiven && !_stage.IsPaused && !_hasFailed;
        if (wanted == IsOpen)
            return;
        if (wanted && !_stage.Host.OpenMicrophone())
        {
            _hasFailed = true;
            Log.Warning("[Microphone] It does not open.");
        }
        else if (wanted)
        {
            IsOpen = true;
        }
        else
        {
            IsOpen = false;
            _stage.Host.CloseMicrophone();
        }

        Changed?.Invoke();
    }
}
