namespace Engine;

/// <summary>What the application asks of the machine that it runs on. What a machine does not have, it answers so at
/// once.</summary>
public interface IHost
{
    ProgramFacts Program { get; }

    DeviceFacts Device { get; }

    Folders Folders { get; }

    string Clipboard { get; set; }

    /// <summary>Opens a web page or a new mail outside the application. Only http, https and mailto leave it.</summary>
    bool OpenAddress(string address);

    /// <summary>Shows a file that came with the program, in whatever the user reads such files with.</summary>
    bool OpenPackagedFile(string name);

    /// <summary>Puts a PNG file into an album among the user's pictures. Its path, or none where that failed.</summary>
    string? SavePicture(string album, string name, byte[] png);

    /// <summary>Whether <see cref="Notify"/> shows anything.</summary>
    bool CanNotify { get; }

    /// <summary>Tells the user something while they do something else. From any thread.</summary>
    void Notify(string title, string words);

    /// <summary>Has the system start the program with these words at this hour of the chosen days, also while it is
    /// closed; without any days no more. False where the system takes no such job.</summary>
    Task<bool> ScheduleWeeklyStart(IReadOnlyList<DayOfWeek> days, int hour, string words);

    /// <summary>Holds off the screen saver.</summary>
    void KeepAwake(bool on);

    /// <summary>The window fills the screen from the next frame on, or is a window again.</summary>
    bool IsFullScreen { get; set; }

    /// <summary>The surface has this shape from the next frame on.</summary>
    void RequestOrientation(SurfaceShape shape);

    /// <summary>Text is typed from now on, near this rectangle in surface pixels; none when typing is over.</summary>
    void SetTextInputArea(RectNode? near);

    /// <summary>What the output device calls itself.</summary>
    string SoundOutputName { get; }

    /// <summary>False where nobody hears what is played, for lack of a device. It is known once something was
    /// played.</summary>
    bool HasSoundOutput { get; }

    /// <summary>The output takes blocks from the mixer, or rests.</summary>
    void PlaySound(bool on);

    /// <summary>The input devices, the one that listens first.</summary>
    IReadOnlyList<string> MicrophoneNames { get; }

    /// <summary>Samples go to the stage's microphone from now on. False where there is no device.</summary>
    /// <param name="attempt">How often it has opened and given no sound. The system may have it twice.</param>
    bool OpenMicrophone(int attempt);

    void CloseMicrophone();
}
