namespace Engine;

/// <summary>The running engine, which runs all parts of a frame in their order. A host creates one, gives it time and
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
        Renderer = new SceneRenderer(this);
        _resources = new(() => new Resources(host.Folders.Content));
        _preferences = new(() => new Preferences(host.Folders.Data));
        _consent = new(() => new MicrophoneConsent(Preferences));
        _microphone = new(() => new Microphone(this));
        Mixer = new Mixer(Clock, host);
        FramePacing = new FramePacing(this);
        Events.Posted = _context.Posted = FramePacing.RequestFrame;
        Current = this;
        MainThread.Install(_context);
        DetachedErrors.LogUnawaited();
    }

    /// <summary>Null before the host has started and after it has ended.</summary>
    public static Stage? Current { get; private set; }

    /// <summary>The current stage. Throws an <see cref="OperationCanceledException"/> if there is none, so that
    /// background work that outlives the stage ends as cancelled.</summary>
    public static Stage Running => Current ?? throw new OperationCanceledException("No stage is running.");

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
    public SceneRenderer Renderer { get; }
    public SeededRandom Random { get; } = new();
    public Preferences Preferences => _preferences.Value;
    public Resources Resources => _resources.Value;
    public Assets Assets { get; } = new();
    public MicrophoneConsent MicrophoneConsent => _consent.Value;
    public Mixer Mixer { get; }
    public Microphone Microphone => _microphone.Value;

    /// <summary>Set while something is loading that the user waits for: frames then begin as soon as a callback is
    /// posted.</summary>
    public bool IsUserWaiting { get; set; }

    internal FramePacing FramePacing { get; }
    internal UpdateLoop UpdateLoop { get; } = new();
    internal List<SceneObject> PendingDestroy { get; } = [];

    /// <summary>Runs a frame. Its order is relied on: a promise that a routine resolves is handled in the late steps of
    /// the same frame, and everything made in a frame is started and laid out before it is first drawn.</summary>
    public void RunFrame()
    {
        Clock.BeginFrame(afterPause: IsPaused, afterSleep: FramePacing.BeginFrame());
        Mixer.BeginFrame();
        if (_microphone.IsValueCreated)
            Microphone.BeginFrame();
        Events.Dispatch(this);
        Pointers.Dispatch(this);
        Keys.Dispatch(this);
        UpdateLoop.RunStartSteps();
        UpdateLoop.Run(static b => b.EarlyStep());
        UpdateLoop.Run(static b => b.UpdateStep());
        Routines.Run(Clock);
        Delays.Run(Clock);
        Tweens.Run(Clock);
        _context.Run();
        UpdateLoop.RunStartSteps();
        UpdateLoop.Run(static b => b.LateStep());
        DestroyPending();
        UpdateLoop.RunStartSteps();
        Layout.Run();
        // Listeners for the size may have made new objects.
        if (UpdateLoop.RunStartSteps())
            Layout.Run();
        Mixer.EndFrame(IsPaused);
        Renderer.Draw();
        Routines.RunEndOfFrame(Clock);
        DestroyPending();
        SavePreferences();
    }

    internal bool IsMicrophoneOpen => _microphone is { IsValueCreated: true, Value.IsOpen: true };

    /// <summary>Wakes the host for a frame. Can be called from any thread.</summary>
    public void RequestFrame() => FramePacing.RequestFrame();

    /// <summary>Waits until a callback is posted, or for this time. Returns false if none came.</summary>
    internal bool WaitForPosted(TimeSpan timeout) => _context.Wait(timeout);

    /// <summary>Called by the host when the window's size or the display's density changes.</summary>
    public void ResizeSurface(int width, int height, float density)
    {
        Surface.Resize(width, height, density);
        foreach (var scene in Scenes.Loaded)
        {
            foreach (var root in scene.RootList)
            {
                RectNode.Invalidate(root);
                foreach (var canvas in root.GetAllBelow<Canvas>())
                    canvas.FitToSurface();
            }
        }

        Renderer.InvalidateAll();
    }

    /// <summary>Destroys all objects, those of the newest scene first.</summary>
    public void Dispose()
    {
        if (Current != this)
            return;
        Scenes.End();
        DestroyPending();
        if (_preferences.IsValueCreated)
            Preferences.Flush();
        ClearStates();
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
            Preferences.SaveWhenDue(Clock.UnscaledTime);
    }

    private void DestroyPending()
    {
        for (var i = 0; i < PendingDestroy.Count; i++)
            Lifecycle.End(PendingDestroy[i]);
        PendingDestroy.Clear();
    }
}
