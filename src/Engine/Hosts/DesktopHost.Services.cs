using SDL;
using static SDL.SDL3;

namespace Engine;

// The services that the application needs of the desktop.
public sealed unsafe partial class DesktopHost
{
    public ProgramInfo Program { get; }

    public DeviceInfo Device { get; }

    public Folders Folders { get; }

    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <summary>Shows an error in a message box of the system, until the user closes it. For errors before there is a
    /// window.</summary>
    public static void ShowErrorBox(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);

    public bool OpenUrl(string url)
    {
        if (ExternalUrl.IsAllowed(url) && !ExternalUrl.IsPlaceholder(url))
            return SDL_OpenURL(url);
        Log.Warning(ExternalUrl.IsPlaceholder(url)
            ? $"[Host] Not opened, for there is no such page yet: {url}"
            : $"[Host] Not opened, for it is neither a web page nor a mail address: {url}");
        return false;
    }

    public bool OpenPackagedFile(string name)
    {
        var file = Path.Combine(AppContext.BaseDirectory, name);
        // Windows doesn't find a file by its URL if the path has letters beyond ASCII, as in many users' names.
        return File.Exists(file) && SDL_OpenURL(OperatingSystem.IsWindows() ? file : new Uri(file).AbsoluteUri);
    }

    public string? SavePicture(string album, string name, byte[] png) => PictureFolder.Save(
        Environment.SpecialFolder.MyPictures, album, name, png)
        ?? PictureFolder.Save(Environment.SpecialFolder.UserProfile, album, name, png);

    public bool CanNotify => DesktopNotification.IsPossible;

    public void Notify(string title, string text) => DesktopNotification.Show(Program.Name, title, text);

    /// <summary>Shows a notification and waits until the system has accepted it. For a process that ends after
    /// that.</summary>
    public static void NotifyWithoutWindow(string program, string title, string text) =>
        DesktopNotification.Show(program, title, text, waits: true);

    public Task<bool> ScheduleWeeklyStart(IReadOnlyList<DayOfWeek> days, int hour, string arguments) =>
        _scheduling = _scheduling.ContinueWith(_ => SystemJob.Schedule(Program, days, hour, arguments));

    public void KeepAwake(bool on)
    {
        _isKeptAwake = on;
        UpdateScreenSaver();
    }

    private void UpdateScreenSaver()
    {
        if (_isKeptAwake && !_isMinimised)
            SDL_DisableScreenSaver();
        else
            SDL_EnableScreenSaver();
    }

    public bool IsFullScreen { get => _placement.IsFullScreen; set => _placement.IsFullScreen = value; }

    /// <summary>Asks the system for a window of this orientation. As long as the window has another one, the surface
    /// fills only a part of it.</summary>
    public void RequestOrientation(SurfaceOrientation orientation)
    {
        if (_area.RequestOrientation(orientation))
            Stage.Events.Post(_ => Resize());
    }

    public void SetTextInputArea(RectNode? rect)
    {
        if (rect is null)
        {
            SDL_StopTextInput(_window);
            return;
        }

        var area = _area.ToWindow(rect);
        SDL_SetTextInputArea(_window, &area, 0);
        if (!SDL_TextInputActive(_window))
            SDL_StartTextInput(_window);
    }

    public string SoundOutputName => Sound.OutputName;

    public bool HasSoundOutput => Sound.HasOutput;

    /// <summary>The sound devices. Waits for them if another thread is still opening them.</summary>
    private SoundDevices Sound => _sound ??= _soundOpening.Result;

    public void SetOutputRunning(bool on) => Sound.SetPlaying(on);

    public IReadOnlyList<string> MicrophoneNames => Sound.InputNames;

    public bool OpenMicrophone(int attempt) => Sound.StartListening(attempt);

    public void CloseMicrophone() => Sound.StopListening();

    /// <summary>Brings the window to the front and opens the link with which the program was started a second time. Can
    /// be called from any thread. Returns false if the application is ending or hangs.</summary>
    /// <param name="link">Empty if the second start had none.</param>
    /// <param name="activationToken">Lets the window come to the front on Wayland.</param>
    public bool OpenLink(string link, string activationToken = "")
    {
        if (Stage.HasQuit)
            return false;
        _pendingLinks.Enqueue((link, activationToken));
        Stage.RequestFrame();
        return !_isRunning || SpinWait.SpinUntil(() => _pendingLinks.IsEmpty, LinkTimeout);
    }

    private void ShowLink(string link, string activationToken)
    {
        if (_isMinimised)
            SDL_RestoreWindow(_window);
        if (!WaylandActivation.TryRaise(_window, activationToken))
        {
            SDL_RaiseWindow(_window);
            X11Startup.Complete(_window, activationToken);
        }

        if (link.Length > 0)
            Stage.Events.Post(stage => stage.NotifyLink(link));
    }
}
