/*
 * Checks that the user's identity and the installation date outlive a killed process. Each session
 * opens the program on the same data folder, waits until the session is stored, and kills it by
 * disposing the window.
 */
namespace Window.Tests;

/// <summary>Restarts the application after its process was killed.</summary>
public sealed class RestartTests : IDisposable
{
    private const string Usage = "Orvo.Usage.UsageManager.";
    private const string Identity =
        "orvo.core.persistence.secure_cloud_persistent_value.orvo.remoting.user_identity_connector.user_identity";

    private readonly VirtualScreen _screen = new();
    private readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("restart-");

    public void Dispose()
    {
        _screen.Dispose();
        _data.Delete(recursive: true);
    }

    [Fact]
    public void KeepsTheIdentityAfterACrash()
    {
        var first = KillInSession(1);
        var second = KillInSession(2);
        // Without this, two sessions that both lack an identity would count as equal.
        Assert.NotEqual("", first.GetText(Identity));
        foreach (var key in new[] { Identity, Usage + "InstallDate" })
            Assert.Equal(first.GetText(key), second.GetText(key));
    }

    /// <summary>Kills the program, and returns the preferences that it has stored.</summary>
    private Preferences KillInSession(int number)
    {
        var folder = Folders.CreateBelow(_data.FullName).Data;
        using (var window = _screen.Open("Tirro", "--data", _data.FullName))
        {
            // Reads the preferences anew at each poll, until the counter on disk reaches this
            // session's number.
            window.WaitFor(
                _ => new Preferences(folder).GetInt(Usage + "UsageSessionCountSinceInstall") == number,
                $"session {number}");
        }

        // Read after the kill, so it holds only what the program had stored by then.
        return new(folder);
    }
}
