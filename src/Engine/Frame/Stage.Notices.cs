namespace Engine;

/// <summary>What the whole application is told.</summary>
public sealed partial class Stage
{
    private readonly List<string> _earlyLinks = [];
    private Action<string>? _linkOpened;

    /// <summary>Sound and microphone rest while the application is paused, and go on when it is back.</summary>
    public event Action<bool>? PauseChanged;

    /// <summary>A link has called the running application. One that comes before anybody hears it is told in the frame
    /// after somebody does.</summary>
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

    /// <summary>An output or a microphone was plugged in or out.</summary>
    public event Action? SoundDevicesChanged;

    /// <summary>The output that was heard is gone, as when headphones are pulled out. What plays goes on with the next
    /// one. With the name of the one that is gone.</summary>
    public event Action<string>? SoundOutputLost;

    /// <summary>The host ends after the present frame.</summary>
    public bool HasQuit { get; private set; }

    public bool IsPaused { get; private set; }

    public bool IsFocused { get; private set; } = true;

    /// <summary>Lets the current frame finish; every behaviour is told, and from then on hears of no pause.</summary>
    public void Quit()
    {
        if (HasQuit)
            return;
        HasQuit = true;
        NotifyAll(static b => b.QuitStep());
    }

    /// <summary>Minimised or hidden. The present frame is finished, then they rest until the application is
    /// back.</summary>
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

    /// <summary>Losing the focus pauses nothing.</summary>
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

    /// <summary>Every behaviour of an active object, switched on or not.</summary>
    private void NotifyAll(Action<Behaviour> notice)
    {
        foreach (var behaviour in Scenes.FindAll<Behaviour>())
        {
            if (behaviour is { Exists: true, Object.IsPendingDestroy: false })
                Engine.UpdateLoop.Run(behaviour, notice);
        }
    }
}
