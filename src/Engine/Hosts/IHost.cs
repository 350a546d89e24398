namespace Engine;

/// What the application asks of the machine that it runs on. What a machine does not have, it answers so at once.
public interface IHost
{
    ProgramFacts Program { get; }

    DeviceFacts Device { get; }

    Folders Folders { get; }

    string Clipboard { get; set; }

    /// Opens a web page or a new mail outside the application. Only http, https and mailto leave it.
    bool OpenAddress(string address);

    /// Puts a PNG file into an album among the user's pictures. Its path, or none where that failed.
    string? SavePicture(string album, string name, byte[] png);

    /// Tells the user something while they do something else. From any thread.
    void Notify(string title, string words);

    /// Holds off the screen saver.
    void KeepAwake(bool on);

    /// The surface has this shape from the next frame on.
    void WantShape(SurfaceShape shape);

    /// Text is typed from now on, near this rectangle in surface pixels; none when typing is over.
    void TakeText(RectNode? near);

    /// What the output device calls itself.
    string SoundOutputName { get; }

    /// The output takes blocks from the mixer, or rests.
    void PlaySound(bool on);

    /// The input devices, the one that listens first.
    IReadOnlyList<string> MicrophoneNames { get; }

    /// Samples go to the stage's microphone from now on. False where there is no device.
    bool OpenMicrophone();

    void CloseMicrophone();
}
