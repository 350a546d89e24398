namespace Engine;

/// <summary>The services of the machine that the application runs on. Members of a missing service return false, null
/// or an empty value at once.</summary>
public interface IHost
{
    ProgramInfo Program { get; }

    DeviceInfo Device { get; }

    Folders Folders { get; }

    string Clipboard { get; set; }

    /// <summary>Opens a web page or a new mail outside the application. Returns false for URLs with another scheme than
    /// http, https and mailto, and if the system refuses.</summary>
    bool OpenUrl(string url);

    /// <summary>Opens a file that came with the program, in the user's own program for such files.</summary>
    bool OpenPackagedFile(string name);

    /// <summary>Saves a PNG file in an album among the user's pictures. Returns its path, or null if that
    /// failed.</summary>
    string? SavePicture(string album, string name, byte[] png);

    /// <summary>Whether <see cref="Notify"/> shows anything.</summary>
    bool CanNotify { get; }

    /// <summary>Shows a desktop notification. Called from any thread.</summary>
    void Notify(string title, string text);

    /// <summary>Lets the system start the program with these arguments, at this hour of the given days. An empty list
    /// removes the job. Returns false if the system refuses.</summary>
    Task<bool> ScheduleWeeklyStart(IReadOnlyList<DayOfWeek> days, int hour, string arguments);

    /// <summary>Keeps the screen saver from starting, or allows it again.</summary>
    void KeepAwake(bool on);

    /// <summary>Whether the window fills the screen. Takes effect with the next frame.</summary>
    bool IsFullScreen { get; set; }

    /// <summary>Gives the surface this orientation from the next frame on.</summary>
    void RequestOrientation(SurfaceOrientation orientation);

    /// <summary>Turns text input on, for a field with this rectangle in surface pixels. Null turns it off.</summary>
    void SetTextInputArea(RectNode? rect);

    /// <summary>The name of the output device in use.</summary>
    string SoundOutputName { get; }

    /// <summary>False if there is no device to play on. This is known only after something was played.</summary>
    bool HasSoundOutput { get; }

    /// <summary>Starts or pauses the output, which takes its samples from the mixer.</summary>
    void SetOutputRunning(bool on);

    /// <summary>Names of the input devices, beginning with the one in use.</summary>
    IReadOnlyList<string> MicrophoneNames { get; }

    /// <summary>Opens the recording device, which then passes its samples to the stage's microphone. Returns false if
    /// there is no device.</summary>
    /// <param name="attempt">How many attempts before this one have opened a device that gave no samples. The system
    /// may list a device twice, so another attempt can open the other entry.</param>
    bool OpenMicrophone(int attempt);

    void CloseMicrophone();
}
