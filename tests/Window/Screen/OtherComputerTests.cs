/*
 * Checks the question that the program asks when its data folder seems to come from another
 * computer. The test runs the program three times on one folder: to create the data, to dismiss
 * the question, and to answer it. Between the runs it edits or reads the files directly.
 */
namespace Window.Tests;

/// <summary>Starts the program with a data folder from another computer.</summary>
public sealed class OtherComputerTests : IDisposable
{
    private const string Welcome = "Tirro.Model.TirroLogic#PendingOnboarding";

    private readonly VirtualScreen _screen = new();
    private readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("moved-");

    public void Dispose()
    {
        _screen.Dispose();
        _data.Delete(recursive: true);
    }

    /// <param name="button">Its middle, on the window of a phone.</param>
    [Theory]
    [InlineData(112, true)]
    [InlineData(300, false)]
    public void AsksTheLearnerWhetherExistingProgressIsTheirs(int button, bool isNew)
    {
        var folder = Folders.CreateBelow(_data.FullName).Data;
        using (var window = Open())
            window.WaitFor(_ => new Preferences(folder).GetInt(Welcome) == 1, "the welcome");
        // Edited only after the first window is disposed, which kills the program, so that it
        // can't overwrite the change. Flush stores it before the next start.
        Preferences played = new(folder);
        played.Set(Welcome, 0);
        played.Flush();
        var (note, device) = (Path.Combine(folder, "computers"), Path.Combine(folder, "device-id"));
        // Replaces the program's own entry, so the next start finds a computer that it doesn't
        // know.
        File.WriteAllText(note, "another one\n");
        var before = File.ReadAllText(device);
        using (var window = Open())
        {
            WaitForQuestion(window);
            // Escape gives no answer, so the question has to return at the next start.
            window.Do("key", "Escape");
        }

        // The note is unchanged.
        Assert.Equal("another one\n", File.ReadAllText(note));
        using (var window = Open())
        {
            WaitForQuestion(window);
            window.Click(button, 852);
            // The note held 12 characters, so more than 64 show that the program has written to
            // it.
            window.WaitFor(_ => File.ReadAllText(note).Length > 64 && File.Exists(device), "the answer");
        }

        // The left button, at 112, must change the device's identity and set the old data aside in
        // "former-1". The right one, at 300, must do neither.
        Assert.Equal(isNew, File.ReadAllText(device) != before);
        Assert.Equal(isNew, Directory.Exists(Path.Combine(folder, "former-1")));
    }

    /// <summary>Waits for the popup, by its filled button.</summary>
    private static void WaitForQuestion(ProgramWindow window) => window.WaitFor(
        static picture => picture.GetPixel(225, 852) is { Red: > 150, Green: < 100 }, "the question");

    private ProgramWindow Open() => _screen.Open("Tirro", "--data", _data.FullName);
}
