using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>What the application asks of the desktop.</summary>
public sealed unsafe partial class DesktopHost
{
    private readonly WindowTurn _turn = new();

    public ProgramFacts Program { get; }

    public DeviceFacts Device { get; }

    public Folders Folders { get; }

    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    /// <summary>In a window of the system's own, until somebody closes it: for what goes wrong before there is any
    /// other.</summary>
    public static void TellWithoutWindow(string title, string words) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, words, null);

    public bool OpenAddress(string address)
    {
        if (Address.MayLeave(address))
            return SDL_OpenURL(address);
        Log.Warning($"[Host] Not opened, for only web and mail addresses leave the application: {address}");
        return false;
    }

    public bool OpenPackaged(string name)
    {
        var file = Path.Combine(AppContext.BaseDirectory, name);
        return File.Exists(file) && SDL_OpenURL(new Uri(file).AbsoluteUri);
    }

    public string? SavePicture(string album, string name, byte[] png) =>
        PictureFolder.Save(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures), album, name, png);

    public void Notify(string title, string words) => DesktopNotice.Show(Program.Name, title, words);

    public void KeepAwake(bool on)
    {
        if (on)
            SDL_DisableScreenSaver();
        else
            SDL_EnableScreenSaver();
    }

    /// <summary>The window is asked to turn; until it does, or if it can't, a surface of that shape stands inside
    /// it.</summary>
    public void WantShape(SurfaceShape shape)
    {
        if (_shape == shape)
            return;
        _shape = shape;
        int width, height;
        SDL_GetWindowSize(_window, &width, &height);
        var wanted = _turn.SizeFor(shape, width, height);
        if (wanted != (width, height))
            SizeWindow(width, height, wanted.Width, wanted.Height);
        Stage.Events.Post(_ => Resize());
    }

    public void TakeText(RectNode? near)
    {
        if (near is null)
        {
            SDL_StopTextInput(_window);
            return;
        }

        var corners = near.WorldCorners();
        var pixels = SDL_GetWindowPixelDensity(_window);
        SDL_Rect area = new()
        {
            x = (int)((corners[1].X + _shown.x) / pixels), y = (int)((_shown.h - corners[1].Y + _shown.y) / pixels),
            w = (int)((corners[3].X - corners[1].X) / pixels), h = (int)((corners[1].Y - corners[3].Y) / pixels),
        };
        SDL_SetTextInputArea(_window, &area, 0);
        if (!SDL_TextInputActive(_window))
            SDL_StartTextInput(_window);
    }

    public string SoundOutputName => Sound.OutputName;

    private SoundDevices Sound => _sound ??= new SoundDevices(Stage);

    public void PlaySound(bool on) => Sound.Play(on);

    public IReadOnlyList<string> MicrophoneNames => Sound.InputNames;

    public bool OpenMicrophone() => Sound.Listen();

    public void CloseMicrophone() => Sound.StopListening();

    /// <summary>From any thread: a second start hands its link over and leaves. The window comes to the
    /// front.</summary>
    public void OpenLink(string link) => _links.Enqueue(link);

    private void ShowLink(string link)
    {
        if (_isResting)
            SDL_RestoreWindow(_window);
        SDL_RaiseWindow(_window);
        if (link.Length > 0)
            Stage.Events.Post(stage => stage.TellLink(link));
    }

    /// <summary>About its middle, as far as the screen has room.</summary>
    private void SizeWindow(int width, int height, int toWidth, int toHeight)
    {
        int x, y;
        SDL_Rect area;
        SDL_GetWindowPosition(_window, &x, &y);
        if (!SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(_window), &area))
        {
            SDL_SetWindowSize(_window, toWidth, toHeight);
            return;
        }

        var scale = Math.Min(1, Math.Min((float)area.w / toWidth, (float)area.h / toHeight));
        (toWidth, toHeight) = ((int)(toWidth * scale), (int)(toHeight * scale));
        SDL_SetWindowSize(_window, toWidth, toHeight);
        SDL_SetWindowPosition(
            _window,
            Math.Clamp(x + (width - toWidth) / 2, area.x, area.x + area.w - toWidth),
            Math.Clamp(y + (height - toHeight) / 2, area.y, area.y + area.h - toHeight));
    }
}
