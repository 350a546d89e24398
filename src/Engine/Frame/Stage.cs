namespace Engine;

/// The running engine: everything that happens in a frame, in its order. A host creates one, hands it time and
/// input, and shows its picture.
public sealed partial class Stage : IDisposable
{
    private readonly MainThreadContext _context = new();

    public Stage(Surface surface, IHost host, TimeProvider? time = null)
    {
        Contract.Precondition(Current is null, "One stage runs at a time.");
        Surface = surface;
        Host = host;
        Clock = new Clock(time ?? TimeProvider.System);
        Painter = new Painter(this);
        Current = this;
        MainThread.Install(_context);
    }

    /// None before the host has started and after it has ended.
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
    public Painter Painter { get; }

    internal Steps Steps { get; } = new();
    internal List<SceneObject> Graveyard { get; } = [];

    /// One frame. The order is relied on: a promise found ready by a routine settles in the late steps of the same
    /// frame, and everything made in a frame is started and laid out before it is first drawn.
    public void Frame()
    {
        Clock.BeginFrame();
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
        Painter.Draw();
        Routines.RunEndOfFrame();
        Sweep();
    }

    /// The host's window has another size or stands on another display.
    public void ResizeSurface(int width, int height, float density)
    {
        Surface.Resize(width, height, density);
        foreach (var scene in Scenes.Loaded)
            foreach (var root in scene.RootList)
            {
                RectNode.Forget(root);
                root.Get<Canvas>()?.Fit();
            }

        Painter.MarkAll();
    }

    public void Dispose()
    {
        foreach (var scene in Scenes.Loaded)
            foreach (var root in scene.Roots.ToArray())
                root.DestroyNow();
        Surface.Dispose();
        MainThread.Install(null);
        Current = null;
    }

    private void Sweep()
    {
        for (var i = 0; i < Graveyard.Count; i++)
            Life.End(Graveyard[i]);
        Graveyard.Clear();
    }
}
