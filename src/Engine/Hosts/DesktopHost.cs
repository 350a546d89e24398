using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Runs the stage in a window: passes it time and input, and shows the pictures that it draws.</summary>
public sealed unsafe partial class DesktopHost : IHost, IDisposable
{
    private static readonly TimeSpan FrameTime = TimeSpan.FromSeconds(1) / 60;

    private static readonly TimeSpan ShutdownTimeout = TimeSpan.FromSeconds(1.9);
    private static readonly TimeSpan JobTimeout = TimeSpan.FromSeconds(1);

    /// <summary>How long <see cref="OpenLink"/> waits for the main loop. The second start, which has sent the link,
    /// waits a little longer.</summary>
    private static readonly TimeSpan LinkTimeout = TimeSpan.FromSeconds(3);

    /// <summary>The size of a new window in logical pixels.</summary>
    private static readonly Vector2 PhoneSize = new(412, 892);
    private static readonly Vector2 TabletSize = new(1180, 820);

    private readonly SDL_Window* _window;
    private readonly WindowArea _area;
    private readonly WindowPlacement _placement;
    private readonly WindowInput _input;
    private readonly WindowPresenter _presenter;
    private readonly WindowDrag _drag;
    private readonly ConcurrentQueue<(string Link, string ActivationToken)> _pendingLinks = new();
    private readonly Task<SoundDevices> _soundOpening;
    private SoundDevices? _sound;
    private Task<bool> _scheduling = Task.FromResult(true);
    private volatile bool _isRunning;
    private bool _isShown;
    private bool _isDrawing;
    /// <summary>Whether the window has lost its picture, and has to show all of it again.</summary>
    private bool _isExposed = true;

    /// <summary>Whether the window is minimised or hidden. Once the stage is paused for that, no frames run.</summary>
    private bool _isMinimised;
    /// <summary>Whether a page needs the screen to stay on while the window can be seen.</summary>
    private bool _isKeptAwake;
    /// <summary>1 while <see cref="Sleep"/> waits, or else 0.</summary>
    private int _isAsleep;

    public DesktopHost(ProgramInfo program)
    {
        FallbackFonts.Prepare();
        Program = program;
        Folders = program.Folders ?? Folders.ForUser(program.Name);
        // Text fields draw the text that an input method composes.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition");
        // Otherwise, the screen never sleeps while the window is open. It is read only at the start.
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        // Desktops show this as the reason why the screen stays on.
        SDL_SetHint(SDL_HINT_SCREENSAVER_INHIBIT_ACTIVITY_NAME, program.Purpose);
        // By this id the desktop finds the program's entry, with its name and icon.
        SDL_SetAppMetadata(program.Name, (Utf8String)null, program.Id);
        // SDL prefers X11 to older Wayland compositors. Sway would then enlarge a small picture on a fine display.
        if (Environment.GetEnvironmentVariable("SWAYSOCK") is { Length: > 0 })
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "wayland,x11");
        // With XInput 2, SDL 3.5.0 drops the wheel on X11 while another window has the keyboard, such as a browser with
        // sheet music. Without it touchpads scroll in steps, and a touchscreen acts as a mouse, which is the lesser
        // evil. Remove this with the first package that contains SDL's fix.
        SDL_SetHint("SDL_VIDEO_X11_XINPUT2", "0");
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new NoScreenException(SDL_GetError());
        X11Errors.LogInsteadOfExit();
        // Otherwise each touch is reported a second time, as a mouse.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        // Otherwise each press of a pen is reported as a mouse and as a finger.
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0");
        // The click that brings the window to the front also presses the button below it, since learners switch between
        // this window and one with sheet music or a film.
        if (!OperatingSystem.IsMacOS())
            SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        // Without Num Lock, the numeric pad moves the cursor. Macs have no such lock: there it always types digits.
        if (!OperatingSystem.IsMacOS())
            SDL_SetHint(SDL_HINT_KEYCODE_OPTIONS, "hide_numpad,french_numbers,latin_letters");
        // Otherwise, Windows only lets the taskbar blink when a link opens a page.
        SDL_SetHint(SDL_HINT_FORCE_RAISEWINDOW, "1");
        _window = WindowPlacement.Open(program.Name, program.UsesTabletLayout ? TabletSize : PhoneSize, Folders.Data);
        _placement = new(_window, Folders.Data);
        _presenter = WindowPresenter.Create(_window);
        _area = new(_window);
        _area.Measure(out var pixels, out var density);
        Surface surface = new(pixels.Width, pixels.Height, density) { SafeAreaInsets = _area.MeasureSafeArea() };
        Device = DeviceInfo.Of(surface, program.UsesTabletLayout);
        Stage = new Stage(surface, this);
        Stage.FramePacing.WakeHost = Wake;
        _input = new(Stage, _window, _area);
        _presenter.Reset(surface.Width, surface.Height);
        _drag = new(DrawWhileDragged);
        // Sound devices may take long to answer, and the start shouldn't wait for them.
        _soundOpening = Task.Run(() => new SoundDevices(Stage));
    }

    public Stage Stage { get; }

    /// <summary>The colour beside a page that doesn't fill the window.</summary>
    public Colour LetterboxColour { get => _presenter.LetterboxColour; set => _presenter.LetterboxColour = value; }

    /// <summary>Runs frames until the application or the user ends it. After that the process has two seconds to close
    /// stores and devices.</summary>
    public void Run()
    {
        DetachedErrors.LogInsteadOfExit();
        _isRunning = true;
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, QuitOnSignal);
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, QuitOnSignal);
        using var hungUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, QuitOnHangup);
        RunFrames(static () => false);
        _placement.Save(_area.IsRotated);
        LimitShutdown();
    }

    /// <summary>Runs frames before the application begins, until a question to the user is answered. Returns false if
    /// the user closes the window instead.</summary>
    public bool RunUntil(Task answered)
    {
        RunFrames(() => answered.IsCompleted);
        return !Stage.HasQuit;
    }

    private void RunFrames(Func<bool> isOver)
    {
        var watch = Stopwatch.StartNew();
        var due = TimeSpan.Zero;
        while (!Stage.HasQuit && !isOver())
        {
            ReadEvents();
            if (_isMinimised && Stage.IsPaused)
            {
                SDL_WaitEventTimeout(null, 250);
                continue;
            }

            Draw();
            if (Stage.FramePacing.PlanSleep() is > 0 and var maxSeconds)
            {
                // This frame only moves the clock on. Otherwise, an animation that the event starts would skip
                // the time of the sleep.
                if (Sleep(maxSeconds))
                    Draw();
                due = watch.Elapsed;
                continue;
            }

            due = watch.Elapsed > due + FrameTime ? watch.Elapsed : due + FrameTime;
            if (due - watch.Elapsed is not { Ticks: > 0 } timeLeft)
                continue;
            if (!Stage.IsUserWaiting)
            {
                SDL_DelayNS((ulong)timeLeft.TotalNanoseconds);
                continue;
            }

            Stage.WaitForPosted(timeLeft);
            due = watch.Elapsed;
        }
    }

    /// <summary>Runs one frame and shows its picture. Can be called before <see cref="Run"/>.</summary>
    public void Draw()
    {
        _isDrawing = true;
        Stage.RunFrame();
        Present();
        _isDrawing = false;
    }

    public void Dispose()
    {
        // What the learner has done is saved first, in case the time for closing runs out.
        _drag.Dispose();
        Stage.Dispose();
        _scheduling.ContinueWith(static _ => { }).Wait(JobTimeout);
        Sound.Dispose();
        _presenter.Dispose();
        SDL_DestroyWindow(_window);
        // SDL would wait for a sound server that hangs.
        if (!Sound.IsServerHanging)
            SDL_Quit();
    }

    /// <summary>Ends the process after a while, even if something hangs.</summary>
    private static void LimitShutdown()
    {
        new Thread(Exit) { IsBackground = true, Name = "End" }.Start();

        static void Exit()
        {
            Thread.Sleep(ShutdownTimeout);
            Log.Warning("[Host] Closing stores and devices took too long, so the process is ended.");
            Environment.Exit(0);
        }
    }

    /// <summary>Waits for an event, or for a frame that another thread requests. Returns true if one came in
    /// time.</summary>
    private bool Sleep(double seconds)
    {
        Interlocked.Exchange(ref _isAsleep, 1);
        var isWoken = Stage.FramePacing.IsFrameRequested || SDL_WaitEventTimeout(null, (int)(seconds * 1000));
        Interlocked.Exchange(ref _isAsleep, 0);
        return isWoken;
    }

    /// <summary>Ends <see cref="Sleep"/>. Called from any thread.</summary>
    private void Wake()
    {
        if (Interlocked.Exchange(ref _isAsleep, 0) == 0)
            return;
        SDL_Event wakeEvent = new() { type = (uint)SDL_EventType.SDL_EVENT_USER };
        SDL_PushEvent(&wakeEvent);
    }

    private void Quit()
    {
        _isMinimised = false;
        Stage.Events.Post(static stage => stage.Quit());
    }

    private void QuitOnSignal(PosixSignalContext signal)
    {
        signal.Cancel = true;
        Quit();
        // If the desktop has ended already, SDL may never return from reading its events.
        LimitShutdown();
    }

    /// <summary>Quits because the terminal is closed. From then on writing to it throws, perhaps in the midst of
    /// saving.</summary>
    private void QuitOnHangup(PosixSignalContext signal)
    {
        Console.SetOut(TextWriter.Null);
        Console.SetError(TextWriter.Null);
        QuitOnSignal(signal);
    }

    private void Resize()
    {
        _area.Measure(out var pixels, out var density);
        _isExposed = true;
        var surface = Stage.Surface;
        if (pixels == (surface.Width, surface.Height) && density == surface.Density)
            return;
        surface.SafeAreaInsets = _area.MeasureSafeArea();
        Stage.ResizeSurface(pixels.Width, pixels.Height, density);
        _presenter.Reset(pixels.Width, pixels.Height);
        // While GNOME on X11 resizes a window, it may miss pictures if there is no graphics card.
        Stage.Delays.Call(0.5f, () => _isExposed = true);
    }

    /// <summary>Runs a frame while the main loop waits for the end of a drag. Does nothing during another frame, or if
    /// the last one has just been shown: the mouse can report a thousand positions a second.</summary>
    private void DrawWhileDragged()
    {
        if (_isDrawing || Stage.HasQuit || Stage.Clock.RealTime - Stage.Clock.UnscaledTime < FrameTime.TotalSeconds / 2)
            return;
        Resize();
        Draw();
    }

    /// <summary>Draws everything again, after the display has lost the picture.</summary>
    private void RedrawAll()
    {
        _presenter.Reset(Stage.Surface.Width, Stage.Surface.Height);
        Stage.Renderer.InvalidateAll();
    }

    /// <summary>Copies the changed parts of the picture into the window, if there are any.</summary>
    private void Present()
    {
        var changed = Stage.Renderer.ChangedAreas;
        if (changed.Count == 0 && !_isExposed)
            return;
        // The window comes up with its first picture, never empty.
        if (!_isShown)
        {
            WindowIcon.ApplyTo(_window);
            _isShown = SDL_ShowWindow(_window);
            X11Startup.Complete(_window);
        }

        using var pixels = Stage.Surface.SkiaSurface.PeekPixels();
        _presenter.Show(pixels, changed, _isExposed, _area.SurfaceArea);
        _isExposed = false;
    }
}
