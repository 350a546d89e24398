namespace Engine;

/// <summary>The running engine: everything that happens in a frame, in its order. A host creates one, hands it time and
/// input, and shows its picture.</summary>
public sealed partial class Stage : IDisposable
{
    private readonly MainThreadContext _context = new();
    private readonly Lazy<Preferences> _preferences;
    private readonly Lazy<Resources> _resources;
    private readonly Lazy<MicrophoneConsent> _consent;
    private readonly Lazy<Microphone> _microphone;

    public Stage(Surface surface, IHost host, TimeProvider? time = null)
    {
        Contract.Precondition(Current is null, "One stage runs at a time.");
        Surface = surface;
        Host = host;
        Clock = new Clock(time ?? TimeProvider.System);
        Painter = new SceneRenderer(this);
        _resources = new(() => new Resources(host.Folders.Content));
        _preferences = new(() => new Preferences(host.Folders.Data));
        _consent = new(() => new MicrophoneConsent(Preferences));
        _microphone = new(() => new Microphone(this));
        Mixer = new Mixer(Clock, host);
        QuietTime = new FramePacing(this);
        Events.Posted = _context.Posted = QuietTime.Stir;
        Current = this;
        MainThread.Install(_context);
        DetachedErrors.Log();
    }

    /// <summary>None before the host has started and after it has ended.</summary>
    public static Stage? Current { get; private set; }

    public static Stage Running => Current ?? throw new InvalidOperationException("No stage is running.");

    public IHost Host { get; }
    public Surface Surface { get; }
    public Clock Clock { get; }
    public Scenes Scenes { get; } = new();
    public HostEvents Events { get; } = new();
    public PointerInput Pointers { get; } = new();
    public KeyInput Keys { get; } = new();
    public Routines Routines { get; } = new();
    public Delays Delays { get; } = new();
    public Tweens Tweens { get; } = new();
    public Layout Layout { get; } = new();
    public SceneRenderer Painter { get; }
    public SeededRandom Dice { get; } = new();
    public Preferences Preferences => _preferences.Value;
    public Resources Resources => _resources.Value;
    public Assets Assets { get; } = new();
    public MicrophoneConsent MicrophoneConsent => _consent.Value;
    public Mixer Mixer { get; }
    public Microphone Microphone => _microphone.Value;
    public DeveloperCommands DeveloperCommands { get; } = new();

    /// <summary>Set while somebody waits for what is loaded: a frame then begins as soon as anything was posted for
    /// it.</summary>
    public bool IsHurried { get; set; }

    internal FramePacing QuietTime { get; }
    internal UpdateLoop Steps { get; } = new();
    internal List<SceneObject> Graveyard { get; } = [];

    /// <summary>One frame. The order is relied on: a promise found ready by a routine settles in the late steps of the
    /// same frame, and everything made in a frame is started and laid out before it is first drawn.</summary>
    public void Frame()
    {
        Clock.BeginFrame(afterPause: IsPaused, afterRest: QuietTime.End());
        Mixer.BeginFrame();
        if (_microphone.IsValueCreated)
            Microphone.BeginFrame();
        Events.Dispatch(this);
        Pointers.Dispatch(this);
        Keys.Dispatch(this);
        Steps.Start();
        Steps.Run(static b => b.FixedStep());
        Steps.Run(static b => b.UpdateStep());
        Routines.Run(Clock);
        Delays.Run(Clock);
        Tweens.Run(Clock);
        _context.Run();
        Steps.Start();
        Steps.Run(static b => b.LateStep());
        Sweep();
        Steps.Start();
        Layout.Run();
        // Those who heard of a new size may have made more.
        if (Steps.Start())
            Layout.Run();
        Mixer.EndFrame(IsPaused);
        Painter.Draw();
        Routines.RunEndOfFrame(Clock);
        Sweep();
        SavePreferences();
    }

    internal bool IsListening => _microphone is { IsValueCreated: true, Value.IsOpen: true };

    /// <summary>From any thread, for what only frames look at: the next one comes at once.</summary>
    public void RequestFrame() => QuietTime.Stir();

    /// <summary>What the host does between two frames of a hurried stage.</summary>
    internal bool WaitForPosted(TimeSpan longest) => _context.Wait(longest);

    /// <summary>The host's window has another size or stands on another display.</summary>
    public void ResizeSurface(int width, int height, float density)
    {
        Surface.Resize(width, height, density);
        foreach (var scene in Scenes.Loaded)
            foreach (var root in scene.RootList)
            {
                RectNode.Forget(root);
                foreach (var canvas in root.GetAllBelow<Canvas>())
                    canvas.Fit();
            }

        Painter.InvalidateAll();
    }

    /// <summary>Every object runs its disable and destroy steps, the newest scene first.</summary>
    public void Dispose()
    {
        if (Current != this)
            return;
        Scenes.End();
        Sweep();
        if (_preferences.IsValueCreated)
            Preferences.Flush();
        ForgetStates();
        Surface.Dispose();
        MainThread.Install(null);
        Current = null;
    }

    private void SavePreferences()
    {
        if (!_preferences.IsValueCreated)
            return;
        if (IsPaused || HasQuit)
            Preferences.Flush();
        else
            Preferences.SaveInTime(Clock.UnscaledTime);
    }

    private void Sweep()
    {
        for (var i = 0; i < Graveyard.Count; i++)
            Lifecycle.End(Graveyard[i]);
        Graveyard.Clear();
    }
}
