namespace Engine;

// Receives what the host reports about the window, the sound devices and links, and passes it on.
public sealed partial class Stage
{
    private readonly List<string> _earlyLinks = [];
    private Action<string>? _linkOpened;

    /// <summary>Raised with true when the application is paused, and with false when it is resumed. Sound and
    /// microphone stop meanwhile.</summary>
    public event Action<bool>? PauseChanged;

    /// <summary>Raised when a link opens the running application. Links that come before there is a listener are kept
    /// for it.</summary>
    public event Action<string>? LinkOpened
    {
        add
        {
            _linkOpened += value;
            foreach (var link in _earlyLinks)
                Events.Post(stage => stage.NotifyLink(link));
            _earlyLinks.Clear();
        }
        remove => _linkOpened -= value;
    }

    /// <summary>Raised when a sound output or a microphone was plugged in or out.</summary>
    public event Action? SoundDevicesChanged;

    /// <summary>Raised with the name of the sound output that was in use and is gone, as when headphones are unplugged.
    /// Sound continues through another one.</summary>
    public event Action<string>? SoundOutputLost;

    /// <summary>Whether the host ends after the current frame.</summary>
    public bool HasQuit { get; private set; }

    public bool IsPaused { get; private set; }

    public bool IsFocused { get; private set; } = true;

    /// <summary>Ends the application after the current frame. Behaviours get their quit step, and no pause step after
    /// that.</summary>
    public void Quit()
    {
        if (HasQuit)
            return;
        HasQuit = true;
        NotifyAll(static b => b.QuitStep());
    }

    /// <summary>Called by the host when the window is minimised or hidden, and when it is shown again. Frames stop
    /// meanwhile.</summary>
    public void NotifyPause(bool paused)
    {
        if (HasQuit || IsPaused == paused)
            return;
        IsPaused = paused;
        if (paused)
            NotifyAll(static b => b.PauseStep(true));
        else
            NotifyAll(static b => b.PauseStep(false));
        PauseChanged?.Invoke(paused);
    }

    /// <summary>Called by the host when the window gets or loses the focus, which pauses nothing.</summary>
    public void NotifyFocus(bool focused)
    {
        if (IsFocused == focused)
            return;
        IsFocused = focused;
        if (focused)
            NotifyAll(static b => b.FocusStep(true));
        else
            NotifyAll(static b => b.FocusStep(false));
    }

    public void NotifySoundDevicesChanged()
    {
        Microphone.Refresh();
        SoundDevicesChanged?.Invoke();
    }

    public void NotifySoundOutputLost(string name) => SoundOutputLost?.Invoke(name);

    public void NotifyMicrophoneLost() => Microphone.Reopen();

    public void NotifyLink(string link)
    {
        if (_linkOpened is null)
            _earlyLinks.Add(link);
        else
            _linkOpened(link);
    }

    /// <summary>Runs a step of every behaviour on an active object, also of disabled ones.</summary>
    private void NotifyAll(Action<Behaviour> step)
    {
        foreach (var behaviour in Scenes.FindAll<Behaviour>())
        {
            if (behaviour is { Exists: true, Object.IsPendingDestroy: false })
                Engine.UpdateLoop.Run(behaviour, step);
        }
    }
}
