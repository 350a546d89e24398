using System.Collections.Concurrent;

namespace Engine;

// The services that an application needs of its machine. Tests can read what was requested.
public sealed partial class HeadlessHost
{
    private readonly WindowOrientation _orientation = new();

    public ProgramInfo Program { get; set; }

    public DeviceInfo Device { get; }

    /// <summary>The program's own folders, or else temporary ones that are deleted with the host.</summary>
    public Folders Folders => _folders ??= Program.Folders ?? Folders.CreateBelow((_temporaryFolder = new()).Path);

    public string Clipboard { get; set; } = "";

    /// <summary>The URLs and files that were opened outside the application.</summary>
    public List<string> OpenedUrls { get; } = [];

    public bool IsKeptAwake { get; private set; }

    public bool OpenUrl(string url)
    {
        if (!ExternalUrl.IsAllowed(url))
            return false;
        OpenedUrls.Add(url);
        return true;
    }

    public bool OpenPackagedFile(string name)
    {
        if (!File.Exists(Path.Combine(AppContext.BaseDirectory, name)))
            return false;
        OpenedUrls.Add(name);
        return true;
    }

    public string? SavePicture(string album, string name, byte[] png) =>
        PictureFolder.Save(Path.Combine(Folders.Data, "pictures"), album, name, png);

    /// <summary>Notifications that were shown.</summary>
    public ConcurrentQueue<(string Title, string Text)> Notifications { get; } = [];

    public bool CanNotify { get; set; } = true;

    public void Notify(string title, string text) => Notifications.Enqueue((title, text));

    /// <summary>The scheduled weekly start as a text: days, hour and arguments. Null simulates a system that schedules
    /// nothing.</summary>
    public string? WeeklyStartText { get; set; }

    public Task<bool> ScheduleWeeklyStart(IReadOnlyList<DayOfWeek> days, int hour, string arguments)
    {
        if (WeeklyStartText is null)
            return Task.FromResult(days.Count == 0);
        WeeklyStartText = days.Count == 0 ? "" : $"{string.Join(' ', days)} {hour}: {arguments}";
        return Task.FromResult(true);
    }

    public void KeepAwake(bool on) => IsKeptAwake = on;

    public bool IsFullScreen { get; set; }

    public void RequestOrientation(SurfaceOrientation orientation) => Stage.Events.Post(stage =>
    {
        var size = (stage.Surface.Width, stage.Surface.Height);
        var newSize = _orientation.ChangeOrientation(
            orientation, size.Width, size.Height, maxSize: (int.MaxValue, int.MaxValue));
        if (newSize != size)
            stage.ResizeSurface(newSize.Width, newSize.Height, stage.Surface.Density);
    });

    public void SetTextInputArea(RectNode? rect) { }
}
